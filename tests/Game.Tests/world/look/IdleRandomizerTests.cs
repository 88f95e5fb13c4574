/*
 * Checks that an animator state behaviour draws a random idle number with uneven odds, and that it
 * acts in the idle loop only, though the walk state carries it too.
 */
using Engine;
using Xunit;

public sealed class IdleRandomizerTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Only_the_idle_loop_picks_the_next_fidget()
    {
        var machine = new AnimatorMachine
        {
            parameters =
            [
                new()
                {
                    name = "idleRandom",
                    kind = AnimatorParameterKind.Int,
                    value = 7,
                },
            ],
            states =
            [
                new() { name = "Walk", behaviours = [new IdleRandomizer()] },
                new() { name = "IdleLoop", behaviours = [new IdleRandomizer()] },
            ],
        };
        Animator animator = _ground.Make(new Animator { machine = machine });
        animator.Play("IdleLoop");
        // The start value 7 is still there after the loop is entered, so the draw comes later, on
        // the switch away from it.
        Assert.Equal(7, animator.GetInt("idleRandom"));
        int[] picked = new int[3];
        for (int i = 0; i < 1000; i++)
        {
            animator.Play("Walk");
            // A number outside 0 to 2 would throw here.
            picked[animator.GetInt("idleRandom")]++;
            animator.Play("IdleLoop");
        }
        // The bounds lie around 600 and 200 of 1000, which leaves about 200 for the last number.
        Assert.InRange(picked[0], 550, 650);
        Assert.InRange(picked[1], 150, 250);
    }
}
