using System.Diagnostics.CodeAnalysis;
using BenchmarkDotNet.Attributes;
using Engine;

/// <summary>
/// Forty foes in a room of 9 × 13 cells, all looking for a way in the same step. They stand in four columns, so most of
/// them must go around others.
/// </summary>
public class Paths
{
    const int MostIterations = 1000;

    /// <summary>As large as the world of a stage.</summary>
    static readonly Vector2Int _world = new(800, 720);

    readonly List<(Foe Foe, Grid Cell)> _foes = [];
    readonly List<Grid> _path = [];
    readonly GridRepository _fresh = new();
    Game _game = null!; // Made anew by each set-up.
    GridRepository _cells = null!;

    [GlobalSetup]
    public void SetUp()
    {
        _game = new Game();
        SleepingManagers.Add();
        _game.Add(_cells = new GridRepository());
        _cells.Initialize(new Grid?[_world.x, _world.y]);
        for (int x = 0; x < 9; x++)
        for (int y = 0; y < 13; y++)
        {
            Put(new Floor(), x, y);
            if (y == 1 && x % 2 == 0 && x != 4)
                Put(new GridFeature(), x, y).Object.Add<SightBlocker>();
            else if (x % 2 == 1 && y is > 0 and < 11)
                _foes.Add((Put(new Foe(), x, y), At(x, y)));
        }
        // A wall on each side of the room.
        for (int i = 0; i < 44; i++)
            new SceneObject("wall") { LocalPosition = new(i % 2 * 10 - 1, i / 2) }.Add<SightBlocker>();
        if (ToHero() is < 40 and int ways)
            throw new InvalidOperationException($"Only {ways} foes have a way to the hero.");
    }

    [GlobalCleanup]
    public void CleanUp() => _game.Dispose();

    [Benchmark(Description = "40 paths to the hero")]
    public int ToHero() => FindAll(At(4, 0));

    /// <summary>The worst case: each foe searches the whole room in vain.</summary>
    [Benchmark(Description = "40 paths that don't exist")]
    public int Nowhere() => FindAll(At(40, 40));

    /// <summary>Forgets all cells of the last stage, and makes those of a first room.</summary>
    [Benchmark(Description = "Cells of a new stage")]
    public Grid? NewStage()
    {
        _fresh.RenewMainWorld(_world);
        Grid? last = null;
        for (int x = 0; x < 80; x++)
        for (int y = 0; y < 80; y++)
            last = _fresh.GetGridAt(x, y);
        return last;
    }

    [Benchmark(Description = "40 looks at the hero")]
    public int Looks()
    {
        int seen = 0;
        Grid hero = At(4, 0);
        foreach ((_, Grid cell) in _foes)
            if (GridQuery.HasLineOfSight(cell, hero))
                seen++;
        return seen;
    }

    int FindAll(Grid goal)
    {
        int ways = 0;
        foreach ((Foe foe, Grid cell) in _foes)
            if (AStarPathfinder.FindPath(cell, goal, MovementType.Ground, foe, MostIterations, _path))
                ways++;
        return ways;
    }

    Grid At(int x, int y) =>
        _cells.GetGridAt(x, y) ?? throw new InvalidOperationException($"There is no cell ({x}, {y}).");

    T Put<T>(T thing, int x, int y)
        where T : Component, IGridEntity
    {
        var body = new SceneObject(typeof(T).Name) { IsOn = false, LocalPosition = new(x, y) };
        body.Add(thing);
        if (thing is Character)
            Bodies.Complete(body);
        body.IsOn = true;
        return thing.Initialize(At(x, y)) ? thing : throw new InvalidOperationException($"({x}, {y}) is taken.");
    }

    sealed class Foe : Character
    {
        [SetsRequiredMembers]
        public Foe() => data = new CharacterData { maxHp = 1 };
    }
}
