using Engine;
using Xunit;

public sealed class FolderFilesTests
{
    [Fact]
    public void A_file_that_another_program_holds_for_a_moment_is_waited_for()
    {
        using var folder = new TestFolder();
        var files = new FolderFiles(folder.FullPath);
        files.Write("save.json", "{1}"u8);
        var scanner = new FileStream(folder["save.json"], FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        // A thread of its own: on a busy machine the shared ones let go too late.
        var moment = new Thread(() =>
        {
            Thread.Sleep(20);
            scanner.Dispose();
        });
        moment.Start();
        Assert.Equal("{1}"u8.ToArray(), files.Read("save.json"));
        moment.Join();
    }

    [Fact]
    public void One_that_is_held_for_a_moment_is_deleted_after_it()
    {
        using var folder = new TestFolder();
        var files = new FolderFiles(folder.FullPath);
        // Only Windows refuses to delete a held file. A folder in its place is refused everywhere.
        Directory.CreateDirectory(folder["list"]);
        var moment = new Thread(() =>
        {
            Thread.Sleep(20);
            Directory.Delete(folder["list"]);
        });
        moment.Start();
        files.Delete("list");
        moment.Join();
        Assert.False(Path.Exists(folder["list"]));
    }

    [Fact]
    public void Nobody_but_its_owner_may_read_a_save()
    {
        using var folder = new TestFolder();
        new FolderFiles(folder.FullPath).Write("save.json", "{1}"u8);
        // On Windows the rights of the folder count.
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(folder["save.json"]));
    }
}
