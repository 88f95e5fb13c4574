/*
 * Checks that a text written through SafeFile is either found again whole or replaced by the copy
 * before it, whatever goes wrong on the disk. The function given to Read decides whether a text is
 * usable: null or an exception means damage. Damaged copies must be kept under a name with
 * "broken", while a file that merely can't be read stays untouched. CallsLeft makes the disk fail
 * at a chosen change.
 */
using System.Text;
using Engine;
using Xunit;

public sealed class SafeFileTests
{
    [Fact]
    public void No_power_cut_loses_a_finished_write()
    {
        // A fixed seed makes every run cut the power at the same places.
        var chance = new Random(5);
        var disk = new ForgetfulFiles();
        int finished = 0,
            next = 1;
        for (int cut = 0; cut < 2000; cut++)
        {
            // 1 to 13 changes, so the cut may fall into the first write or into a later one, at
            // any of its steps.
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
                // The write that was cut may still be found on the disk, so its number is used up
                // and not given out again.
                next++;
            }
            disk.Restart(chance);
            string? read = new SafeFile(disk, "save.json").Read(text =>
                text.StartsWith('<') && text.EndsWith('>') ? text : null
            );
            int number = read is null ? 0 : int.Parse(read[1..^1]);
            // If 7 was finished and 8 was cut, next is 9, and both 7 and 8 are right. Less would
            // be a lost write.
            Assert.InRange(number, finished, next - 1);
            // What has been read once must not vanish later: if 8 was found, the next cut may not
            // bring back 7.
            finished = number;
        }
        // A power cut alone must never leave a file that is taken for damaged.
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
    public void The_log_tells_why_a_file_could_not_be_used()
    {
        var log = new TestLog();
        // Only through this game do warnings reach the log.
        using var game = new Game(log: log);
        var disk = new ForgetfulFiles();
        disk.Write("save.json", "{ cut o"u8);
        Assert.Null(new SafeFile(disk, "save.json").Read<string>(_ => throw new FormatException("it has no end")));
        Assert.Contains(log.Warnings, static warning => warning.Contains("it has no end"));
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
        // The text that was read came from the previous copy, so that is the one to be put aside,
        // not the damaged file.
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
        // Two writes, because each one moves the copies on by a name. A damaged copy still in its
        // place would be lost by then.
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
        // Writing is refused as long as the content is unknown, or it would replace a save that
        // nobody has seen. The next Read that succeeds lifts this.
        Assert.Throws<IOException>(() => file.Write("<2>"));
        disk.Unreadable = null;
        Assert.Equal("<1>", file.Read(text => text));
        file.Write("<2>");
        // Two files: the new one and the previous. Nothing was set aside as broken.
        Assert.Equal(("<2>", 2), (file.Read(text => text), disk.Names().Count));
    }

    [Fact]
    public void A_damaged_file_that_is_held_on_to_is_set_aside_before_the_next_write()
    {
        var disk = new ForgetfulFiles();
        disk.Write("save.json", "{ cut o"u8);
        var file = new SafeFile(disk, "save.json");
        disk.Write("save.json.previous", "{0}"u8);
        // The attempt to set the damaged file aside fails, yet Read still has to return the
        // previous copy.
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
        // The second change fails, when {2} is already written in full but the exchange of the
        // files is not finished.
        disk.CallsLeft = 2;
        Assert.Throws<IOException>(() => file.Write("{2}"));
        disk.CallsLeft = int.MaxValue;
        Assert.Equal("{2}", new SafeFile(disk, "save.json").Read(Whole));
        // Reading has also cleared up: no third file is left of the write that failed.
        Assert.Equal(["save.json", "save.json.previous"], disk.Names().Order());
    }

    [Fact]
    public void A_disk_with_room_for_two_copies_is_enough()
    {
        var disk = new ForgetfulFiles();
        // No write may begin while two files are there, so from the third save on an old copy has
        // to go first.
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

    /// <summary>
    /// A closing brace is enough to tell a whole text from one that was cut off.
    /// </summary>
    static string? Whole(string text) => text.EndsWith('}') ? text : null;
}
