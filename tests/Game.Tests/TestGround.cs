/*
 * Runs a game on a grid covered with Floor, so that a test can place components on cells and play
 * time forward. The constructor must add the repository to the game and give it its empty array
 * before Put can look up a cell. Dispose ends the game first and then turns logged errors into a
 * failed test.
 */
using Engine;

/// <summary>A running game with a field of plain floor.</summary>
public sealed class TestGround : IDisposable
{
    readonly GridRepository _cells = new();

    public TestGround(int width = 5, int height = 5)
    {
        Game = new Game(log: Log);
        Game.Add(_cells);
        _cells.Initialize(new Grid?[width, height]);
        for (int x = 0; x < width; x++)
            for (int y = 0; y < height; y++) Put(new Floor(), x, y);
    }

    public Game Game { get; }
    public TestLog Log { get; } = new();

    public Grid this[int x, int y] => _cells.GetGridAt(x, y) ?? throw new ArgumentOutOfRangeException($"({x}, {y})");

    /// <summary>On an object of its own, together with its other parts.</summary>
    public T Make<T>(T thing, params Component[] parts) where T : Component
    {
        // Stays off until the parts, and after them the thing itself, are on it.
        var at = new SceneObject(typeof(T).Name) { IsOn = false };
        foreach (Component part in parts) at.Add(part);
        at.Add(thing);
        at.IsOn = true;
        return thing;
    }

    public T Put<T>(T thing, int x, int y, params Component[] parts) where T : Component, IGridEntity
    {
        if (!Make(thing, parts).Initialize(this[x, y])) throw new InvalidOperationException($"{thing} can't stand on {this[x, y]}.");
        return thing;
    }

    public void Step(float seconds)
    {
        // Rounds up, so even a fraction of a step plays a whole one.
        for (int steps = (int)MathF.Ceiling(seconds * Clock.StepsPerSecond); steps > 0; steps--) Game.Step();
    }

    public void Dispose()
    {
        Game.Dispose();
        if (Log.Errors.Count > 0) throw new InvalidOperationException(string.Join("\n", Log.Errors));
    }
}
