/*
 * Checks that a Summoner brings a summon at once and its duplicate a little later, and that what
 * it sends carries the right strength and size. The constructor puts a foe on the ground and tunes
 * the hero's karma, and Bring reports back through a callback that fills _came.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class SummonerTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly Enemy _foe;
    readonly List<(float Strength, bool IsDuplicate)> _came = [];
    readonly Summoner _summoner;

    public SummonerTests()
    {
        _foe = _game.Driver.Put<Enemy>("sparring-foe", 6, 4);
        _summoner = new(_game.Hero, this);
        AttributeSystem karma = _game.Hero.AttributeSystem;
        karma.Tune(this, tuning =>
        {
            tuning.SummonPerformanceBonus = 0.3f;
            // A chance of 1 makes a duplicate certain, so a missing one can only mean that it was
            // called off.
            tuning.SummonDuplicateChance = 1;
            tuning.SummonDuplicatePerformance = 0.5f;
        });
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Duplicates_follow_unless_target_or_summoner_has_gone()
    {
        // The first callback comes within Bring itself, while the duplicate needs time to pass.
        Summon();
        Assert.Equal([(1.3f, false)], _came);
        _game.Driver.Run(0.3f);
        Assert.Equal([(1.3f, false), (0.65f, true)], _came);

        Summon();
        // Cleaning up before the delay is over must call off the duplicate still waiting.
        _summoner.CleanUp();
        _game.Driver.Run(0.3f);
        Summon();
        Pool.Return(_foe.Object);
        // The next foe comes in the same body.
        _game.Driver.Put<Enemy>("sparring-foe", 6, 4);
        _game.Driver.Run(0.3f);
        // Only the very first summon got its duplicate. The new foe must not be taken for the old
        // target.
        Assert.Equal(1, _came.Count(one => one.IsDuplicate));

        void Summon() => _summoner.Bring((strength, isDuplicate) => _came.Add((strength, isDuplicate)), _foe);
    }

    [Fact]
    public void What_carries_a_summon_is_as_large_as_it_is_strong()
    {
        AttackData boomerang = _game.Driver.Content.Get<AttackData>("boomerang");
        float more = 0;
        // Heard after the summoner, which listens only while it sends.
        _game.Hero.AttackSystem.OnModuleSpawned += (_, flight) =>
            more = flight.Context.OneTimeModifiers.Sum(modifier => modifier.Value);
        _summoner.Send(boomerang, 1.3f, new Vector3(4, 4, 0), new Vector3(6, 4, 0), power: 0.5f);
        // A shot grows out of the hand.
        _game.Driver.Run(0.1f);
        float size = _game.Driver.Find<ModuleExecutor>().visual.LocalScale.X;
        // Strength 1.3 gives size 1 + 0.3 / 3 = 1.1. The modifiers add up to 1.3 × 1.5 - 1 = 0.95,
        // so strength and power are multiplied, not added.
        Assert.Equal((1.1f, 0.95f), (MathF.Round(size, 3), MathF.Round(more, 3)));
    }
}
