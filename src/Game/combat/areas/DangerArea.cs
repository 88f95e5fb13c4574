using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A warning on a cell that is about to be hit. It fills up, and the hit comes when it is full.</summary>
public sealed class DangerArea : Component
{
    const string TemplateName = "danger-area";
    const float LeastSize = 0.15f,
        BeatsPerSecond = 4,
        Beat = 0.1f,
        AtHisFeet = -0.46f;

    public required SceneObject filling;

    /// <summary>Drawn over everything on the cell, since a crowd hides the red filling.</summary>
    public required SceneObject corners;

    /// <summary>Replaces the corners on the hero's own cell: a whole, pulsing frame that his body can't hide.</summary>
    public required SceneObject here;

    /// <summary>Shown for a heavy hit.</summary>
    public required SceneObject skull;

    /// <summary>How long it takes to fill up, unless the caller says otherwise.</summary>
    public float seconds = 0.6f;

    Routine? _filling;
    Grid? _cell,
        _below;
    bool _isHeavy;

    /// <summary>Warns on that cell. Returns null outside the room, where nobody can stand.</summary>
    /// <param name="isHeavy">Adds a skull, for a heavy hit.</param>
    public static SceneObject? Show(Grid? cell, float fillSeconds, float secondsAfter = 0, bool isHeavy = false)
    {
        if (cell?.GridTile is null)
            return null;
        SceneObject shown = Pool.Get(Game.Of<Content>().Get<Template>(TemplateName), new(cell.x, cell.y));
        DangerArea area = shown.Need<DangerArea>();
        area._isHeavy = isHeavy;
        area.Last(fillSeconds, secondsAfter);
        return shown;
    }

    public static bool LiesOn(Grid cell)
    {
        foreach (DangerArea area in Game.Own<Shown>().Areas)
            if (area._cell == cell)
                return true;
        return false;
    }

    protected override void Enabled()
    {
        Vector2Int place = RoomRngKeyUtility.ToGridPos(new(Object.Position, 0));
        _cell = GridRepository.Instance.GetGridAt(place);
        _below = GridRepository.Instance.GetGridAt(place.x, place.y - 1);
        Game.Own<Shown>().Areas.Add(this);
        _isHeavy = false;
        Last(seconds);
    }

    protected override void Disabled() => Game.Own<Shown>().Areas.Remove(this);

    // Corners would hide the face of an enemy who stands here, or on the cell below, from where his head reaches up.
    // The hero can't step onto an enemy's cell anyway.
    protected override void LateUpdate()
    {
        here.IsOn = _cell?.GridEntity is Player;
        corners.IsOn = !here.IsOn && _cell?.GridEntity is not Enemy && _below?.GridEntity is not Enemy;
        skull.IsOn = _isHeavy && (here.IsOn || corners.IsOn);
        skull.LocalPosition = new(0, here.IsOn ? AtHisFeet : 0);
        here.LocalScale = skull.LocalScale = new(
            1 + Beat * MathF.Abs(MathF.Sin((float)(Clock.Time % 1) * BeatsPerSecond * MathF.PI))
        );
    }

    /// <param name="secondsAfter">
    /// How much longer the full warning stays, for something that is still on its way.
    /// </param>
    public void Last(float fillSeconds, float secondsAfter = 0)
    {
        _filling?.Stop();
        _filling = Run(Co_Fill(fillSeconds, secondsAfter));
    }

    IEnumerator Co_Fill(float fillSeconds, float secondsAfter)
    {
        double start = Clock.Time;
        while (!Clock.IsOver(start + fillSeconds))
        {
            filling.LocalScale = new Vector2(float.Lerp(LeastSize, 1, (float)(Clock.Time - start) / fillSeconds));
            yield return null;
        }
        filling.LocalScale = Vector2.One;
        if (secondsAfter > 0)
            yield return Wait.Seconds(secondsAfter);
        Pool.Return(Object);
    }

    sealed class Shown
    {
        public List<DangerArea> Areas { get; } = [];
    }
}
