/*
 * Checks that queued disk jobs run one after another, and that a failure reaches only whoever
 * awaits that job.
 */
using Engine;
using Xunit;

public sealed class DiskWriterTests
{
    [Fact]
    public async Task Writes_happen_in_their_order_and_a_failed_one_holds_up_no_other()
    {
        var writer = new DiskWriter();
        var disk = new ForgetfulFiles();
        var file = new SafeFile(disk, "save.json");
        using var gate = new ManualResetEventSlim();
        // The first job blocks until the gate opens, so the failing one and all twenty writes are
        // still waiting when Finished is looked at.
        Task held = writer.Enqueue(gate.Wait),
            broken = writer.Enqueue(() => throw new IOException("full"));
        for (int i = 1; i <= 20; i++)
            _ = writer.Write(file, $"<{i}>");
        Task finished = writer.Finished;
        Assert.False(finished.IsCompleted);
        gate.Set();
        await held;
        await Assert.ThrowsAsync<IOException>(() => broken);
        await finished;
        Assert.Equal("<20>", file.Read(text => text));
    }
}
