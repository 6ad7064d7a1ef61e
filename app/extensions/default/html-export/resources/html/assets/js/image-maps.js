// Browsers leave the areas of a picture where they are when the picture becomes smaller. Then it can also be opened whole.
for (const image of document.querySelectorAll('img[usemap]')) {
  const areas = [...document.querySelectorAll('map > area')].map(area => [area, area.coords.split(',')])
  const follow = () => {
    const width = Number(image.getAttribute('width'))
    const scale = image.clientWidth / width
    image.parentElement.querySelector('.full-size').hidden = image.clientWidth > width - 1 // it is a whole number
    for (const [area, places] of areas) area.coords = places.map(place => Math.round(place * scale)).join()
  }
  new ResizeObserver(follow).observe(image)
}
