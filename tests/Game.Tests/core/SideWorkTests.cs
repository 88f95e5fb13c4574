using Engine;
using Xunit;

public sealed class SideWorkTests
{
    /// <summary>
    /// Its steps are far quicker than any thread. What follows would come sooner or later than usual, depending on the
    /// machine.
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
