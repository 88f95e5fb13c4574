/*
 * Fails when a running game allocates: fifty swaying, endlessly scaling objects and one idle
 * routine are stepped together, and the garbage of those steps must be 0.
 */
using System.Collections;
using System.Numerics;
using Engine;
using Xunit;

public sealed class CalmStepTests
{
    [Fact]
    public void A_calm_step_leaves_no_garbage()
    {
        using var game = new Game(log: new TestLog());
        for (int i = 0; i < 50; i++)
        {
            var thing = new SceneObject("thing") { LocalPosition = new(i, 0) };
            thing.Add<Swaying>();
            thing.Add<BoxShape>();
            thing.ScaleTo(2, 1).Repeat(0, yoyo: true);
        }
        game.Routines.Run(Co_Idle());
        // The first 500 steps go unmeasured, so what is allocated just once, such as a list that
        // grows, is not counted.
        Play();
        Assert.Equal(0, Garbage.Of(Play));

        void Play() => game.Step(500);

        static IEnumerator Co_Idle()
        {
            while (true)
                yield return null;
        }
    }

    sealed class Swaying : Component
    {
        protected override void Update() =>
            Object.LocalPosition += new Vector2(0, MathF.Sin((float)Clock.Time) * 0.01f);
    }
}
