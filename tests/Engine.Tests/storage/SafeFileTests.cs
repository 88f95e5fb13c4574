using System.Text;
using Engine;
using Xunit;

public sealed class SafeFileTests
{
    [Fact]
    public void No_power_cut_loses_a_finished_write()
    {
        var chance = new Random(5);
        var disk = new ForgetfulFiles();
        int finished = 0,
            next = 1;
        for (int cut = 0; cut < 2000; cut++)
        {
            disk.CallsLeft = chance.Next(1, 14);
            try
            {
                while (true)
                {
                    new SafeFile(disk, "save.json").Write($"<{next}>");
                    finished = next++;
                }
            }
            catch (IOException)
            {
                next++;
            }
            disk.Restart(chance);
            string? read = new SafeFile(disk, "save.json").Read(text =>
                text.StartsWith('<') && text.EndsWith('>') ? text : null
            );
            int number = read is null ? 0 : int.Parse(read[1..^1]);
            Assert.InRange(number, finished, next - 1);
            finished = number;
        }
        Assert.DoesNotContain(disk.Names(), name => name.Contains("broken"));
    }

    [Fact]
    public void A_damaged_file_is_kept_under_another_name()
    {
        var disk = new ForgetfulFiles();
        disk.Write("save.json", Encoding.UTF8.GetBytes("{ cut o"));
        Assert.Null(new SafeFile(disk, "save.json").Read(Whole));
        Assert.Equal("{ cut o", Encoding.UTF8.GetString(disk.Read("save.json.broken-1")));
        Assert.False(disk.Has("save.json"));
    }

    [Fact]
    public void Put_aside_after_damage_the_copy_that_was_played_stays()
    {
        var disk = new ForgetfulFiles();
        disk.Write("save.json", "{ cut o"u8);
        disk.Write("save.json.previous", "{1}"u8);
        var file = new SafeFile(disk, "save.json");
        Assert.Equal("{1}", file.Read(Whole));
        file.PutAside();
        Assert.Equal("{1}", Encoding.UTF8.GetString(disk.Read("save.json.left-1") ?? []));
        Assert.Null(file.Read(Whole));
    }

    [Fact]
    public void Two_damaged_copies_are_both_kept()
    {
        var disk = new ForgetfulFiles();
        disk.Write("save.json", "{ cut o"u8);
        disk.Write("save.json.previous", "{ wrong"u8);
        var file = new SafeFile(disk, "save.json");
        Assert.Null(file.Read(Whole));
        file.Write("{1}");
        file.Write("{2}");
        Assert.Equal(
            ["{ cut o", "{ wrong"],
            disk.Names()
                .Where(name => name.Contains("broken"))
                .Select(name => Encoding.UTF8.GetString(disk.Read(name)))
                .Order()
        );
    }

    [Fact]
    public void A_byte_order_mark_is_no_damage()
    {
        var disk = new ForgetfulFiles();
        disk.Write("save.json", [0xEF, 0xBB, 0xBF, .. "{1}"u8]);
        Assert.Equal("{1}", new SafeFile(disk, "save.json").Read(text => text.StartsWith('{') ? text : null));
    }

    [Fact]
    public void A_file_that_can_not_be_read_today_stays_where_it_is_until_tomorrow()
    {
        var disk = new ForgetfulFiles { Unreadable = "save.json" };
        disk.Write("save.json", "<1>"u8);
        var file = new SafeFile(disk, "save.json");
        Assert.Equal((null, true, false), (file.Read(text => text), file.IsRefused, file.WasDamaged));
        Assert.Throws<IOException>(() => file.Write("<2>"));
        disk.Unreadable = null;
        Assert.Equal("<1>", file.Read(text => text));
        file.Write("<2>");
        Assert.Equal(("<2>", 2), (file.Read(text => text), disk.Names().Count));
    }

    [Fact]
    public void A_damaged_file_that_is_held_on_to_is_set_aside_before_the_next_write()
    {
        var disk = new ForgetfulFiles();
        disk.Write("save.json", "{ cut o"u8);
        var file = new SafeFile(disk, "save.json");
        disk.Write("save.json.previous", "{0}"u8);
        disk.CallsLeft = 1;
        Assert.Equal("{0}", file.Read(Whole));
        disk.CallsLeft = int.MaxValue;
        file.Write("{1}");
        file.Write("{2}");
        Assert.Equal("{ cut o", Encoding.UTF8.GetString(disk.Read("save.json.broken-1")));
    }

    [Fact]
    public void What_could_not_replace_the_old_file_is_the_newest()
    {
        var disk = new ForgetfulFiles();
        var file = new SafeFile(disk, "save.json");
        file.Write("{1}");
        disk.CallsLeft = 2;
        Assert.Throws<IOException>(() => file.Write("{2}"));
        disk.CallsLeft = int.MaxValue;
        Assert.Equal("{2}", new SafeFile(disk, "save.json").Read(Whole));
        Assert.Equal(["save.json", "save.json.previous"], disk.Names().Order());
    }

    [Fact]
    public void A_disk_with_room_for_two_copies_is_enough()
    {
        var disk = new ForgetfulFiles();
        disk.Writes = () =>
        {
            if (disk.Names().Count > 1)
                throw new IOException("The disk is full.");
        };
        var file = new SafeFile(disk, "save.json");
        for (int i = 1; i <= 5; i++)
            file.Write($"{{{i}}}");
        Assert.Equal("{5}", file.Read(Whole));
    }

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

    [Fact]
    public void Settings_survive_a_restart_whatever_their_keys_are()
    {
        var disk = new ForgetfulFiles();
        var store = new KeyValueStore(disk);
        store.SetText("../name/한글 \"x\"", "값");
        store.SetInt("volume", 7);
        store.SetFloat("size", 1.25f);
        store.Flush();
        var again = new KeyValueStore(disk);
        Assert.Equal(
            ("값", 7, 1.25f, 3),
            (
                again.GetText("../name/한글 \"x\""),
                again.GetInt("volume"),
                again.GetFloat("size"),
                again.GetInt("none", 3)
            )
        );
        again.Delete("volume");
        Assert.False(again.Has("volume"));
    }

    [Fact]
    public void Settings_outlive_a_disk_that_fails_for_a_while()
    {
        var disk = new ForgetfulFiles();
        disk.Write("settings.json", "{ cut o"u8);
        disk.CallsLeft = 1;
        var store = new KeyValueStore(disk);
        store.SetInt("volume", 7);
        disk.CallsLeft = 1;
        Assert.False(store.Flush());
        disk.CallsLeft = int.MaxValue;
        Assert.True(store.Flush());
        Assert.Equal((7, true), (new KeyValueStore(disk).GetInt("volume"), disk.Has("settings.json.broken-1")));
    }

    [Fact]
    public void A_game_that_has_ended_leaves_the_settings_to_the_next_one()
    {
        var disk = new ForgetfulFiles();
        var store = new KeyValueStore(disk);
        store.SetInt("volume", 7);
        store.FlushSoon();
        store.SetInt("starts", 2);
        store.Dispose();
        store.SetInt("volume", 1);
        Assert.False(store.Flush());
        var next = new KeyValueStore(disk);
        Assert.Equal((7, 2), (next.GetInt("volume"), next.GetInt("starts")));
    }

    static string? Whole(string text) => text.EndsWith('}') ? text : null;
}
