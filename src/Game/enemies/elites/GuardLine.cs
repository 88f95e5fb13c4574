using System.Numerics;
using Engine;

/// <summary>A line from a guard to the one that it guards, until it is cut.</summary>
sealed class GuardLine
{
    /// <summary>The length of the line in its picture, in cells.</summary>
    const float ThreadLength = 4;

    /// <summary>
    /// How high the middle of a body lies above its feet, in cells: for an enemy that covers one row, and what each
    /// further row adds.
    /// </summary>
    const float HeartHeight = 0.4f,
        HeightPerRow = 0.3f;

    readonly Enemy _from,
        _to;
    readonly Ref<SceneObject> _line;

    public GuardLine(Enemy from, Enemy to)
    {
        _from = from;
        _to = to;
        _line = Pool.Get(Game.Of<Content>().Get<Template>("command-line"), default);
        Stretch();
    }

    /// <summary>Adjusts the line to where the two are now.</summary>
    public void Stretch()
    {
        if (_line.Now is not { } line)
            return;
        Vector2 start = HeartOf(_from),
            way = HeartOf(_to) - start;
        line.Position = start;
        line.LocalAngle = Angles.Of(way);
        line.LocalScale = new(way.Length() / ThreadLength, 1);
    }

    public void Cut() => Pool.Return(_line.Now);

    static Vector2 HeartOf(Enemy one) =>
        one.ChildTransform.Position + new Vector2(0, HeartHeight + HeightPerRow * (one.data.gridSize.y - 1));
}
