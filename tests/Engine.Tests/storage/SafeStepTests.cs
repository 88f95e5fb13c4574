/*
 * Tests that a step writing several files through SafeStep comes out whole or not at all, on a
 * ForgetfulFiles disk that can run out of calls, refuse writes or lock a name. Open builds a step
 * and its two files anew on the same disk, which stands for a restart of the program. Text writes
 * a pair of numbers and Numbers reads it back: the first number names the write, the second the
 * last write that went to both files. Equal second numbers therefore show that neither file ran
 * ahead.
 */
using System.Text;
using Engine;
using Xunit;

public sealed class SafeStepTests
{
    [Fact]
    public void No_power_cut_leaves_one_file_without_the_other()
    {
        // The fixed seed makes each run cut at the same places, so a failure can be repeated.
        var chance = new Random(3);
        var disk = new ForgetfulFiles();
        int finished = 0,
            next = 1,
            together = 0;
        for (int cut = 0; cut < 3000; cut++)
        {
            (SafeStep step, SafeFile save, SafeFile queue) = Open(disk);
            disk.CallsLeft = chance.Next(1, 40);
            try
            {
                while (true)
                {
                    // Most saves leave the other file as it is.
                    if (chance.Next(3) == 0)
                        step.Write((save, Text(next, together)));
                    else
                    {
                        together = next;
                        step.Write((save, Text(next, next)), (queue, Text(next, next)));
                    }
                    finished = next++;
                }
            }
            catch (IOException)
            {
                // The number of the cut write is used up, whether it reached the disk or not, so
                // no two writes share a number.
                next++;
            }
            disk.Restart(chance);

            (step, save, queue) = Open(disk);
            step.Finish();
            int[] saved = Numbers(save),
                queued = Numbers(queue);
            // With 7 finished and 8 cut off, the save may hold 7 or 8. Anything lower has lost a
            // finished write.
            Assert.InRange(saved[0], finished, next - 1);
            // If write 8 went to both after 5 did, the files end as 5 and 5 or as 8 and 8; a mix
            // fails here.
            Assert.Equal(saved[1], queued[1]);
            (finished, together) = (saved[0], saved[1]);
        }
        Assert.DoesNotContain(disk.Names(), name => name.Contains("broken"));
    }

    [Fact]
    public void What_a_disk_refuses_to_finish_is_read_as_a_whole_and_finished_later()
    {
        for (int cut = 1; cut < 16; cut++)
        for (int refused = 1; refused < 10; refused++)
        {
            var disk = new ForgetfulFiles();
            (SafeStep step, SafeFile save, SafeFile queue) = Open(disk);
            step.Write((save, Text(1, 1)), (queue, Text(1, 1)));
            disk.CallsLeft = cut;
            Try(() => step.Write((save, Text(2, 2)), (queue, Text(2, 2))));

            (step, save, queue) = Open(disk);
            disk.CallsLeft = refused;
            Try(step.Finish);
            int[] found = Numbers(save);
            Assert.Equal(found, Numbers(queue));
            disk.CallsLeft = int.MaxValue;
            // A new write must cope with what the refused Finish left behind, and must not change
            // the queue, which is not part of it.
            step.Write((save, Text(3, 3)));
            Assert.Equal([3, 3], Numbers(save));
            Assert.Equal(found, Numbers(queue));
        }

        static void Try(Action change)
        {
            try
            {
                change();
            }
            catch (IOException) { }
        }
    }

    [Fact]
    public void A_full_disk_keeps_nothing_of_half_a_step()
    {
        var disk = new ForgetfulFiles();
        (SafeStep step, SafeFile save, SafeFile queue) = Open(disk);
        step.Write((save, Text(1, 1)), (queue, Text(1, 1)));
        string[] before = [.. disk.Names()];
        int writes = 0;
        // Set after the first step, so the count begins with the second one: its first write
        // passes and each later one fails.
        disk.Writes = () =>
        {
            if (++writes > 1)
                throw new IOException("The disk is full.");
        };
        Assert.Throws<IOException>(() => step.Write((save, Text(2, 2)), (queue, Text(2, 2))));
        Assert.Equal(before, disk.Names());
        Assert.Equal([1, 1], Numbers(save));
    }

    [Fact]
    public void A_full_disk_is_reported_even_when_half_a_step_can_not_be_taken_back()
    {
        var disk = new ForgetfulFiles();
        (SafeStep step, SafeFile save, SafeFile queue) = Open(disk);
        int writes = 0;
        disk.Writes = () =>
        {
            if (++writes > 2)
                throw new IOException("The disk is full.");
        };
        disk.Locked = "save.json.next";
        Assert.Throws<IOException>(() => step.Write((save, Text(1, 1)), (queue, Text(1, 1))));
        // The locked file is all that may remain; other leftovers have to go although this one
        // can't.
        Assert.Equal(["save.json.next"], disk.Names());
    }

    static (SafeStep, SafeFile, SafeFile) Open(ForgetfulFiles disk)
    {
        SafeFile save = new(disk, "save.json"),
            queue = new(disk, "queue.json");
        return (new SafeStep(disk, "together", save, queue), save, queue);
    }

    static byte[] Text(int number, int together) => Encoding.UTF8.GetBytes($"<{number} {together}>");

    /// <summary>
    /// The brackets show that a text is whole: "&lt;12 12" would still split into two numbers. When
    /// Read yields null the result is 0 and 0, below any written number, as these start at 1.
    /// </summary>
    static int[] Numbers(SafeFile file) =>
        file.Read(text =>
            text.StartsWith('<') && text.EndsWith('>') ? text[1..^1].Split(' ').Select(int.Parse).ToArray() : null
        ) ?? [0, 0];
}
