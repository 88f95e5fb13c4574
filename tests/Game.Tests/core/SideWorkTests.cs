using Engine;
using Xunit;

public sealed class SideWorkTests
{
    /// <summary>
    /// The steps of such a game are far quicker than any thread. If it didn't wait, the work of others would end after
    /// another number of steps on each machine.
    /// </summary>
    [Fact]
    public void A_game_stepped_by_hand_waits_for_what_other_threads_do_for_it()
    {
        using var driver = GameDriver.Start();
        Task<int> next = Next(
            SideWork.Run(static () =>
            {
                Thread.Sleep(100);
                return 1;
            })
        );
        driver.Step();
        Assert.True(next.IsCompletedSuccessfully);

        static async Task<int> Next(Task<int> number) => await number + 1;
    }
}
