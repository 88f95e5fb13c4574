/*
 * Times the building of a stage, the switch between two of its floors, and a step with its
 * picture. Build, GoDown and Ten work on the whole stage. One runs the same Draw as Ten after its
 * set-up has destroyed the other rooms, so the difference between the two is what unplayed rooms
 * cost.
 */
using BenchmarkDotNet.Attributes;
using Engine;

/// <summary>
/// Measures what a stage costs: building it, going from floor to floor, and keeping all rooms while one is played.
/// </summary>
public class Floors
{
    readonly SpriteList _sprites = new(),
        _lights = new();
    GameDriver _driver = null!; // Started by each set-up.

    static StageManager Stages => StageManager.Instance;

    [GlobalSetup(Targets = [nameof(Build), nameof(GoDown), nameof(Ten)])]
    public void SetUp()
    {
        _driver = GameDriver.Start("stage");
        _driver.Run(2);
    }

    [GlobalSetup(Target = nameof(One))]
    public void SetUpOne()
    {
        SetUp();
        // Begins at 1 because floor 0 is the one being played and has to stay.
        for (int floor = 1; floor < 10; floor++)
            Built(floor).Destroy();
        Stages.SideRooms.TearDown(clearProgress: false);
    }

    [GlobalCleanup]
    public void CleanUp() => _driver.Dispose();

    [Benchmark(Description = "ten floors are built")]
    public void Build() => Stages.BeginStage(StageType.Prison);

    /// <summary>
    /// Goes back within the same call, so that the next call finds floor 0 again and does the same
    /// work.
    /// </summary>
    [Benchmark(Description = "from one floor to the next, and back")]
    public void GoDown()
    {
        GameManager.Instance.Floors.Switch(At(1));
        GameManager.Instance.Floors.Switch(At(0));
    }

    [Benchmark(Description = "a step and a picture in a stage of ten rooms")]
    public void Ten() => Draw();

    [Benchmark(Description = "the same with all other rooms taken away")]
    public void One() => Draw();

    static Room At(int floor) =>
        Stages.GetRoom(floor) ?? throw new InvalidOperationException($"There is no floor {floor}.");

    /// <summary>
    /// Throws when a room is missing, so that SetUpOne can't quietly prepare a different stage.
    /// </summary>
    static SceneObject Built(int floor) =>
        At(floor).instantiatedRoom ?? throw new InvalidOperationException($"Floor {floor} has no room.");

    void Draw()
    {
        _driver.Step();
        _sprites.Clear();
        _lights.Clear();
        _driver.Game.Drawing.Draw(_sprites, _lights, new(1080, 1920));
    }
}
