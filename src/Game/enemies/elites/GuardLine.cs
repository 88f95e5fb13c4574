using System.Numerics;
using Engine;

/// <summary>Leads from one who guards to another, until it is cut.</summary>
sealed class GuardLine
{
    /// <summary>How long the thread is in its picture, in cells.</summary>
    const float ThreadLength = 4;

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

    /// <summary>Lays the line anew between the two, who may have moved.</summary>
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

    public void Cut()
    {
        if (_line.Now is { } line)
            Pool.Return(line);
    }

    /// <summary>Higher up in those who cover several rows.</summary>
    static Vector2 HeartOf(Enemy one) =>
        one.ChildTransform.Position + new Vector2(0, 0.1f + 0.3f * one.data.gridSize.y);
}
