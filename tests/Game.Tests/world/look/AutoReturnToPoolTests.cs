/*
 * Checks when an effect object ends by itself: with its particles, after its lifetime, or not at
 * all if it is set to manual.
 */
using Engine;
using Xunit;

public sealed class AutoReturnToPoolTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void An_effect_goes_when_it_is_over()
    {
        var sparks = new ParticleEffect { burst = 3, life = new(0.5f, 0.5f) };
        AutoReturnToPool flying = _ground.Make(new AutoReturnToPool(), new Particles { effect = sparks }),
            waiting = _ground.Make(new AutoReturnToPool { lifeTime = 1 }),
            kept = _ground.Make(
                new AutoReturnToPool { condition = AutoReturnToPool.ReturnCondition.ManualOnly, lifeTime = 0 }
            );
        // The sparks live 0.5 seconds, so they are there at 0.4 and gone at 0.6.
        _ground.Run(0.4f);
        Assert.True(flying.IsAlive);
        _ground.Run(0.2f);
        Assert.False(flying.IsAlive);

        // Effects end in a pause too, or they would gather behind a menu.
        _ground.Game.Clock.Pause(this);
        // The waiting one has a lifetime of 1: it is alive at 0.9 and gone at 1.1, both reached
        // during the pause.
        _ground.Run(0.3f);
        Assert.True(waiting.IsAlive);
        _ground.Run(0.2f);
        _ground.Game.Clock.Release(this);
        Assert.Equal((false, true), (waiting.IsAlive, kept.IsAlive));
    }
}
