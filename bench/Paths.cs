using System.Diagnostics.CodeAnalysis;
using BenchmarkDotNet.Attributes;
using Engine;

/// <summary>Forty foes strewn over a room of 9 × 13 cells, all thinking in the same step.</summary>
public class Paths
{
    const int Limit = 1000;

    readonly List<Foe> _foes = [];
    readonly List<Grid> _path = [];
    Game _game = null!; // Made anew by each set-up.
    GridRepository _cells = null!;

    [GlobalSetup]
    public void SetUp()
    {
        _game = new Game();
        _game.Add(_cells = new GridRepository());
        _cells.Initialize(new Grid?[800, 720]);
        for (int x = 0; x < 9; x++)
            for (int y = 0; y < 13; y++)
            {
                Put(new Floor(), x, y);
                if (x % 4 == 2 && y % 6 == 3) Put(new GridFeature(), x, y).Object.Add<SightBlocker>();
            }
        var chance = new SeededChance(1);
        while (_foes.Count < 40)
        {
            (int x, int y) = (chance.Next(0, 9), chance.Next(1, 13));
            if (_cells.GetGridAt(x, y)?.HasMainObject() == false) _foes.Add(Put(new Foe(), x, y));
        }
        for (int i = 0; i < 44; i++) new SceneObject("wall") { LocalPosition = new(i % 2 * 10 - 1, i / 2) }.Add<SightBlocker>();
        if (ToHero() < 300) throw new InvalidOperationException("Too many foes are walled in to measure anything.");
    }

    [GlobalCleanup] public void CleanUp() => _game.Dispose();

    [Benchmark(Description = "40 paths to the hero")] public int ToHero() => FindAll(_cells.GetGridAt(4, 0));

    /// <summary>The worst case: each looks at the whole room in vain.</summary>
    [Benchmark(Description = "40 paths that don't exist")] public int Nowhere() => FindAll(_cells.GetGridAt(40, 40));

    [Benchmark(Description = "40 looks at the hero")]
    public int Looks()
    {
        int seen = 0;
        Grid? hero = _cells.GetGridAt(4, 0);
        foreach (Foe foe in _foes)
            if (GridQuery.HasLineOfSight(foe.ThisGrid, hero)) seen++;
        return seen;
    }

    int FindAll(Grid? goal)
    {
        int steps = 0;
        foreach (Foe foe in _foes)
            if (goal is not null && foe.ThisGrid is { } from && AStarPathfinder.FindPath(from, goal, MovementType.Ground, foe, Limit, _path)) steps += _path.Count;
        return steps;
    }

    T Put<T>(T thing, int x, int y) where T : Component, IGridEntity
    {
        new SceneObject(typeof(T).Name) { LocalPosition = new(x, y) }.Add(thing);
        return thing.Initialize(_cells.GetGridAt(x, y)) ? thing : throw new InvalidOperationException($"({x}, {y}) is taken.");
    }

    sealed class Foe : Character
    {
        [SetsRequiredMembers] public Foe() => data = new CharacterData { maxHp = 1 };
    }
}
