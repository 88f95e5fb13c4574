using System.Collections;
using System.Numerics;
using Engine;

/// <summary>A cell in which something is about to land. It fills up, and when it is full the blow comes.</summary>
public sealed class DangerArea : Component
{
    const string TemplateName = "danger-area";
    const float LeastSize = 0.15f,
        BeatsPerSecond = 4,
        Beat = 0.1f,
        AtHisFeet = -0.46f;

    public required SceneObject filling;

    /// <summary>Over all that stands or smokes there: in a crowd the red itself is hidden.</summary>
    public required SceneObject corners;

    /// <summary>
    /// Takes the place of the corners where the hero himself stands: a whole frame that beats, so that he can't hide
    /// what he most needs to see.
    /// </summary>
    public required SceneObject here;

    /// <summary>Warns of a heavy blow.</summary>
    public required SceneObject skull;

    /// <summary>Unless somebody says how long.</summary>
    public float seconds = 0.6f;

    Routine? _filling;
    Grid? _cell,
        _below;
    bool _isHeavy;

    /// <summary>Shows the danger on that cell. Nothing beyond the walls, where nobody can stand.</summary>
    /// <param name="isHeavy">A skull warns of the blow.</param>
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

    // Corners would hide the face of a foe on that cell or on the one below, from where his head reaches up. Nobody can
    // step to him anyway.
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

    /// <param name="secondsAfter">For what is on its way then, but not here yet.</param>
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
