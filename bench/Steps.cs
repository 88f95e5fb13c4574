/*
 * Times a single Game.Step under one kind of load: objects with components, routines, tweens or
 * shapes. The benchmarks make the same call, and only the set-up named in each GlobalSetup decides
 * what the step has to do. The loads are built to last, so that late steps cost about as much as
 * early ones.
 */
using System.Collections;
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Engine;

/// <summary>One step of 1/120 s with many things in it.</summary>
public class Steps
{
    Game _game = null!; // Made anew by each set-up.

    [GlobalSetup(Target = nameof(Objects1000))]
    public void SetUp1000() => MakeObjects(1000);

    [GlobalSetup(Target = nameof(Objects10000))]
    public void SetUp10000() => MakeObjects(10000);

    [GlobalSetup(Target = nameof(Routines1000))]
    public void SetUpRoutines()
    {
        _game = new Game();
        for (int i = 0; i < 1000; i++)
            _game.Routines.Run(Co_Run());

        // Never ends and does nothing between its waits, so what is measured is the bare cost of
        // resuming 1,000 routines.
        static IEnumerator Co_Run()
        {
            while (true)
                yield return null;
        }
    }

    [GlobalSetup(Target = nameof(Tweens2000))]
    public void SetUpTweens()
    {
        _game = new Game();
        // One move lasts 0.5 s, which is 60 steps. Without the repetition the tweens would soon be
        // over and the benchmark would time an idle game.
        for (int i = 0; i < 2000; i++)
            new SceneObject("moved").MoveTo(new(i, 1), 0.5f).Repeat(0, yoyo: true);
    }

    [GlobalSetup(Target = nameof(Contacts300))]
    public void SetUpContacts()
    {
        _game = new Game();
        // Shapes stand in rows of nine, 1.3 apart, with only 0.4 between rows. Shape 10, for
        // example, is at (1.3, 0.4) with an angle of 70. Nothing here moves them afterwards.
        for (int i = 0; i < 300; i++)
            new SceneObject("shape")
            {
                LocalPosition = new(i % 9 * 1.3f, i / 9 * 0.4f),
                LocalAngle = i * 7,
            }.Add<BoxShape>();
    }

    [GlobalCleanup]
    public void CleanUp() => _game.Dispose();

    [Benchmark(Description = "1,000 objects, 2 components each")]
    public void Objects1000() => _game.Step();

    [Benchmark(Description = "10,000 objects, 2 components each")]
    public void Objects10000() => _game.Step();

    [Benchmark(Description = "1,000 routines")]
    public void Routines1000() => _game.Step();

    [Benchmark(Description = "2,000 tweens")]
    public void Tweens2000() => _game.Step();

    [Benchmark(Description = "300 contacts")]
    public void Contacts300() => _game.Step();

    void MakeObjects(int count)
    {
        // The game has to exist before the objects, which are made without being told which game
        // they belong to.
        _game = new Game();
        for (int i = 0; i < count; i++)
        {
            var thing = new SceneObject("thing");
            thing.Add<Mover>();
            thing.Add<Turner>();
        }
    }

    /// <summary>
    /// Changes the position in each step, by 1/120 of a unit, so that no object is ever at rest.
    /// </summary>
    sealed class Mover : Component
    {
        protected override void Update() => Object.LocalPosition += new Vector2(Clock.Delta, 0);
    }

    sealed class Turner : Component
    {
        protected override void Update() => Object.LocalAngle += Clock.Delta;
    }
}
