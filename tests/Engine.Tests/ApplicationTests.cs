/*
 * Checks that a failing handler of Paused or Quitting stops neither the handlers after it nor the
 * quit, and that each failure is logged.
 */
using Engine;
using Xunit;

public sealed class ApplicationTests
{
    [Fact]
    public async Task Whoever_fails_keeps_nobody_else_from_saving()
    {
        var log = new TestLog();
        using var game = new Game(log: log);
        var saved = new List<string>();
        game.Application.Paused += () => throw new InvalidOperationException("no hero");
        game.Application.Paused += () => saved.Add("paused");
        game.Application.Quitting += Fail;
        game.Application.Quitting += () =>
        {
            // A handler that joins while the quit is under way must still be called, or "late"
            // would be missing.
            game.Application.Quitting += () =>
            {
                saved.Add("late");
                return Task.CompletedTask;
            };
            return Task.CompletedTask;
        };
        game.Application.SetPaused(true);
        // Changes nothing, so Paused is raised once: one "paused", and one error beside that of
        // Fail.
        game.Application.SetPaused(true);
        await game.Application.Quit();
        Assert.Equal(["paused", "late"], saved);
        Assert.Equal(2, log.Errors.Count);

        Task Fail()
        {
            game.Application.Quitting -= Fail;
            throw new InvalidOperationException("no server");
        }
    }
}
