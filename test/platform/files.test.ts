/*
 * Exercises `files` on a real disk: replacing a file without losing the old one, keeping owner,
 * rights, access lists and tags, and deciding which links may be followed. All tests share one
 * temporary folder and run in order; the first expects it to hold nothing but `project.mdj`, and
 * later ones use that file again. Many need root, because they act as several users in turn.
 */
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import fs, {
  chmodSync,
  chownSync,
  lchownSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import os from 'node:os'
import path from 'node:path'
import { after, test } from 'node:test'
import { files } from 'tessaly/platform/files.js'

const skip = process.platform === 'win32' && 'needs a POSIX system'
const folder = mkdtempSync(path.join(os.tmpdir(), 'files-'))
const file = path.join(folder, 'project.mdj')
after(() => rmSync(folder, { recursive: true }))

test('an old file stays whole when there is no room for the new one', { skip }, () => {
  writeFileSync(file, 'old')
  const write = `import('tessaly/platform/files.js').then(({ files }) => files.write(process.argv[1], 'new'.repeat(1e6)))`
  // Applies to the child alone. The three million bytes it tries to write are far more than 100
  // blocks, so writing fails midway.
  const limited = `ulimit -f 100; exec "$0" "$@"`
  // Code given with `-e` resolves its imports from the working directory, so the child must start
  // here to find the package.
  const { status } = spawnSync('sh', ['-c', limited, process.execPath, '-e', write, file], {
    cwd: import.meta.dirname,
  })
  // A child ended by a signal has the status null, which passes as well.
  assert.notEqual(status, 0)
  assert.equal(readFileSync(file, 'utf8'), 'old')
  assert.deepEqual(readdirSync(folder), ['project.mdj'], 'nothing is left beside it')
})

test('Windows moves and writes nothing that somebody reads, so a save waits for that', t => {
  const { platform } = process
  t.after(() => Object.defineProperty(process, 'platform', { value: platform }))
  Object.defineProperty(process, 'platform', { value: 'win32' })
  const [fresh, moved] = ['fresh.txt', 'moved.txt'].map(name => path.join(folder, name))
  const refuse = () => {
    throw Object.assign(new Error('Somebody reads it.'), { code: 'EBUSY' })
  }
  const { mock } = t.mock.method(fs, 'renameSync')
  // Counted from 0, these renames are refused. A first save thus succeeds at its third attempt,
  // and the move after it at its second.
  for (const call of [0, 1, 3]) mock.mockImplementationOnce(refuse, call)
  files.write(fresh, 'text')
  files.move(fresh, moved)
  assert.equal(readFileSync(moved, 'utf8'), 'text')
  // Only openings with `r+` count down. Two are refused at 2 and 1, the third passes at 0 and
  // leaves -1, which proves that there were exactly three.
  let refusals = 2
  // Taken before the mock is set, or the replacement would call itself.
  const { openSync } = fs
  const opening = t.mock.method(fs, 'openSync', (...values: Parameters<typeof openSync>) =>
    values[1] === 'r+' && refusals-- > 0 ? refuse() : openSync(...values),
  )
  files.write(moved, 'newer')
  assert.deepEqual([readFileSync(moved, 'utf8'), refusals], ['newer', -1])
  opening.mock.restore()
  // From here each rename fails, so the waiting must come to an end and hand on the error.
  mock.mockImplementation(refuse)
  assert.throws(() => files.move(moved, fresh), /reads it/)
  rmSync(moved)
})

test('a file behind a link is replaced, not the link', { skip }, () => {
  const link = path.join(folder, 'link.mdj')
  symlinkSync(file, link)
  files.write(link, 'newer')
  assert.equal(readFileSync(file, 'utf8'), 'newer')
  assert.ok(lstatSync(link).isSymbolicLink())
})

/**
 * Windows has no `geteuid`; the result is then undefined and counts as not root.
 */
const isRoot = process.geteuid?.() === 0
const asUsers = { skip: skip || (!isRoot && 'needs root, who can be anybody') }

/**
 * Runs `action` with the effective rights of another user. The group is changed first, since only
 * root may do that, and on the way back root returns first for the same reason. The ids hold for
 * the whole process, so `action` must be synchronous.
 */
function as(user: number, group: number, action: () => void): void {
  process.setegid!(group)
  process.seteuid!(user)
  try {
    action()
  } finally {
    process.seteuid!(0)
    process.setegid!(0)
  }
}

/** A file of the user 1000 in a folder of its own. */
function fileOf(mode: number, folderMode: number): string {
  // The folder belongs to root, so `folderMode` decides whether other users can put a new file in
  // place of the old one.
  const own = mkdtempSync(path.join(folder, 'own-'))
  const name = path.join(own, 'project.mdj')
  writeFileSync(name, 'old')
  chownSync(name, 1000, 2000)
  // Set separately because the umask would reduce a mode given on creation.
  chmodSync(name, mode)
  chmodSync(own, folderMode)
  return name
}

const rightsOf = (name: string) => {
  const { uid, gid, mode } = statSync(name)
  return [uid, gid, (mode & 0o777).toString(8)]
}

test('a file stays with its owner, its group and their rights', asUsers, () => {
  // `mkdtempSync` lets only its owner in. Without this the other users could not reach any file
  // below, in the later tests either.
  chmodSync(folder, 0o755)
  const shared = fileOf(0o664, 0o777)
  files.write(shared, 'by root')
  assert.deepEqual(rightsOf(shared), [1000, 2000, '664'])
  // The colleague is in the file's group and can replace it with the same group and rights, but
  // the new file is then his own.
  as(1001, 2000, () => files.write(shared, 'by a colleague'))
  assert.deepEqual(rightsOf(shared), [1001, 2000, '664'], 'only root can give files away')
  const foreign = fileOf(0o666, 0o777)
  // This user is outside group 2000 and could not give a new file that group. The owner stays
  // 1000, so the existing file itself was written.
  as(1001, 3000, () => files.write(foreign, 'by somebody else'))
  assert.deepEqual(rightsOf(foreign), [1000, 2000, '666'])
})

const setList = (...values: string[]) => spawnSync('setfacl', values).status === 0
/**
 * Tries both the tool and the disk by setting an entry and removing it again.
 */
const hasLists = isRoot && setList('-m', 'u:0:rwx', folder) && setList('-b', folder)
const withLists = { skip: !hasLists && 'needs root, setfacl, and a disk that keeps such lists' }

test('a file keeps its access list, or that it has none', withLists, () => {
  const listOf = (name: string) => String(spawnSync('getfacl', ['-nc', name]).stdout)
  const [plain, listed] = [fileOf(0o640, 0o777), fileOf(0o660, 0o777)]
  setList('-m', 'g::---,u:1001:rw', listed)
  // The users who may write each file: for the plain one root and the owner, for the other also
  // 1001, whom its list names.
  for (const [file, users] of [
    [plain, [0, 1000]],
    [listed, [0, 1000, 1001]],
  ] as const) {
    const before = listOf(file)
    // New files in the folder now inherit an entry for 1002. A replacement would show it unless
    // the old list, or the lack of one, is restored.
    assert.ok(setList('-dm', 'u:1002:rw', path.dirname(file)), 'for new files')
    for (const user of users) {
      as(user, 2000, () => files.write(file, `by ${user}`))
      assert.equal(readFileSync(file, 'utf8'), `by ${user}`)
      assert.deepEqual([listOf(file), statSync(file).uid], [before, 1000], `${user}`)
    }
  }
})

const tag = (file: string) => spawnSync('setfattr', ['-n', 'user.xdg.tags', '-v', 'draft', file]).status === 0

// The condition runs while the tests are being loaded, and tags the shared folder to find out.
test('a file keeps its tags', { skip: !tag(folder) && 'needs setfattr, and a disk that keeps tags' }, () => {
  const tagged = path.join(folder, 'tagged.mdj')
  writeFileSync(tagged, 'old')
  tag(tagged)
  files.write(tagged, 'new')
  const found = spawnSync('getfattr', ['--only-values', '-n', 'user.xdg.tags', tagged])
  assert.equal(String(found.stdout), 'draft')
})

test('what is protected stays; what only the folder protects is written where it is', asUsers, () => {
  // The folder would allow a replacement, but the file is read-only, and that must decide.
  const file = fileOf(0o444, 0o777)
  as(1001, 3000, () => assert.throws(() => files.write(file, 'new'), { code: 'EACCES' }))
  assert.equal(readFileSync(file, 'utf8'), 'old')
  const open = fileOf(0o666, 0o755)
  // Nothing can be created beside this file, so it is written in place. The shorter second text
  // shows that the remainder of the longer one is cut off.
  for (const text of ['longer than before', 'short'])
    as(1001, 3000, () => {
      files.write(open, text)
      assert.equal(readFileSync(open, 'utf8'), text)
      const unkept = /nobody keeps a copy/
      // Writing in place could lose the old content halfway, so a document is refused here, and
      // the file must still say `short` afterwards.
      assert.throws(() => files.writeDocument(open, 'a project, and nobody has a copy'), unkept)
    })
  assert.equal(readFileSync(open, 'utf8'), 'short')
})

test("somebody else's link in an open folder is not followed", asUsers, () => {
  const open = mkdtempSync(path.join(folder, 'tmp-'))
  // Everybody may create files here, but the sticky bit lets only owners remove them, as is usual
  // for `/tmp`.
  chmodSync(open, 0o1777)
  const victim = path.join(folder, 'victim')
  writeFileSync(victim, 'precious')
  as(1001, 3000, () => symlinkSync(victim, path.join(open, 'out.svg')))
  // Root could write the target without hindrance; the refusal comes from who owns the link.
  assert.throws(() => files.write(path.join(open, 'out.svg'), 'x'), { code: 'EACCES' })
  assert.equal(readFileSync(victim, 'utf8'), 'precious')
})

test('a document stays behind the link that it was opened by', asUsers, () => {
  const [place, share, away] = ['group', 'share', 'away'].map(name => path.join(folder, name))
  for (const each of [place, share]) mkdirSync(each)
  const [shared, name, precious] = [share, place, folder].map(home => path.join(home, 'plan.mdj'))
  // Points the link `name` at another target. `lchownSync` changes the owner of the link itself,
  // not of the file behind it.
  const linkTo = (target: string, owner: number) => {
    rmSync(name, { force: true })
    symlinkSync(target, name)
    lchownSync(name, owner, owner)
  }
  for (const each of [shared, precious]) writeFileSync(each, 'old')
  linkTo(shared, 1001)
  // Reading through the colleague's link is what makes the later write through it acceptable.
  files.readDocument(name)
  renameSync(share, away)
  // While the share is away the link leads nowhere, and the save must fail instead of creating a
  // file elsewhere.
  assert.throws(() => files.writeDocument(name, 'new'), { code: 'ENOENT' })
  renameSync(away, share)
  files.writeDocument(name, 'new')
  assert.equal(readFileSync(shared, 'utf8'), 'new')
  // The same link name now leads to a file that was not opened through it, so the earlier reading
  // no longer helps. With root as the link's owner it is followed again.
  linkTo(precious, 1001)
  assert.throws(() => files.writeDocument(name, 'newer'), { code: 'EACCES' })
  linkTo(precious, 0)
  files.writeDocument(name, 'newer')
  assert.deepEqual(
    [shared, precious].map(each => readFileSync(each, 'utf8')),
    ['new', 'newer'],
  )
})

test('exports follow no link that somebody else has made, wherever it stands', asUsers, async () => {
  const place = mkdtempSync(path.join(folder, 'docs-'))
  const home = path.join(folder, 'home')
  mkdirSync(home)
  writeFileSync(path.join(home, 'index.html'), 'precious')
  const linked = (owner: number, from: string, to: string) => {
    mkdirSync(path.dirname(path.join(place, from)), { recursive: true })
    symlinkSync(to, path.join(place, from))
    lchownSync(path.join(place, from), owner, owner)
  }
  // The foreign link is the file itself in `site`, a folder on the way in `folder`, and hidden
  // behind root's own link in `round`. Only `mine` is root's all the way.
  linked(1001, 'site/index.html', path.join(home, 'index.html'))
  linked(1001, 'folder', home)
  linked(0, 'mine', home)
  linked(0, 'round', 'folder')
  const site = (name: string) =>
    files.writeAll(path.join(place, name), [{ path: 'index.html', content: 'x' }])
  for (const name of ['site', 'folder', 'round']) {
    await assert.rejects(site(name), { code: 'EACCES' }, name)
    assert.throws(() => files.write(path.join(place, name, 'index.html'), 'x'), { code: 'EACCES' }, name)
  }
  assert.equal(readFileSync(path.join(home, 'index.html'), 'utf8'), 'precious')
  // Unlike an export, a document may be written through a folder that somebody else has linked.
  files.writeDocument(path.join(place, 'folder/a.mdj'), 'a project that a colleague has led to')
  await site('mine')
  assert.equal(readFileSync(path.join(home, 'index.html'), 'utf8'), 'x')
})

test('folders are made with those around them, and what can hold none says so at once', { skip }, () => {
  // `path.join` already resolves the dots, so what gets made is `a/c`, without `a/b`.
  const inner = path.join(folder, 'a/b/../c')
  // The second round shows that an existing folder is no error.
  for (const _ of [1, 2]) files.makeFolder(inner)
  assert.ok(files.isFolder(inner))
  for (const wrong of ['/proc/x/y', path.join(file, 'x'), file])
    assert.throws(() => files.makeFolder(wrong), wrong)
})

test('a drive that is not there is no folder, and nothing is around it', t => {
  t.after(() => {
    t.mock.restoreAll()
    syncBuiltinESMExports()
  })
  // Even the root seems missing now, so a search upwards for an existing folder must stop there
  // and pass on the error.
  t.mock.method(fs, 'existsSync', () => false)
  t.mock.method(fs, 'mkdirSync', () => {
    throw Object.assign(new Error('no such drive'), { code: 'ENOENT' })
  })
  // Carries the mocks over to named imports of `node:fs`; after restoring, the same call is needed
  // again.
  syncBuiltinESMExports()
  assert.throws(() => files.makeFolder(path.resolve('/pictures/new')), /no such drive/)
})

test('a device stays one, and the longest names can be saved', { skip }, () => {
  files.write('/dev/null', 'x')
  // A replacement by renaming would have left an ordinary file here.
  assert.ok(lstatSync('/dev/null').isCharacterDevice())
  // 255 bytes is the usual limit for a name, so a temporary name cannot be made by adding to this
  // one.
  const long = path.join(folder, 'x'.repeat(255))
  for (const text of ['first', 'second']) files.write(long, text)
  assert.equal(readFileSync(long, 'utf8'), 'second')
  rmSync(long)
})

test('a save takes away what a killed one left, when it is old', { skip }, () => {
  const own = path.join(folder, 'left')
  mkdirSync(own)
  const left = ['.tessaly-1', '.tessaly-2', 'tessaly-3'].map(name => path.join(own, name))
  for (const name of left) writeFileSync(name, '')
  // The first and third become decades old. Only the first goes: the second is recent, and the
  // third lacks the leading dot.
  for (const name of [left[0], left[2]]) utimesSync(name, 0, 0)
  files.write(path.join(own, 'a'), '')
  assert.deepEqual(readdirSync(own), ['.tessaly-2', 'a', 'tessaly-3'])
})

test('a document has changed when somebody else wrote something else', () => {
  const name = path.join(folder, 'document.mdj')
  writeFileSync(name, 'one')
  assert.equal(files.readDocument(name), 'one')
  const write = (text: string) => {
    writeFileSync(name, text)
    // The time now differs from the one at reading, so for the same text `one` only the content
    // can show that nothing changed.
    utimesSync(name, 1, 1)
    return files.isChanged(name)
  }
  assert.deepEqual([files.isChanged(name), write('one'), write('two')], [false, false, true])
  // Our own save becomes the new state to compare with.
  files.writeDocument(name, 'three')
  assert.equal(files.isChanged(name), false)
  rmSync(name)
  assert.equal(files.isChanged(name), false, 'nothing is lost')
})
