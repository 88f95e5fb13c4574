using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A warning on a cell that is about to be hit. What is left of the time is dark, and what has passed is bright. The
/// cell turns white just before the hit.
/// </summary>
public sealed class DangerArea : Component
{
    const string TemplateName = "danger-area";
    const float LeastSize = 0.15f,
        BeatsPerSecond = 4,
        Beat = 0.1f,
        Brightness = 0.9f,
        Jump = 0.3f,
        WhiteSeconds = 0.15f,
        UpperGone = 0.5f;

    /// <summary>A hole that hurts for many seconds doesn't dazzle for as long.</summary>
    const float LongestWhiteSeconds = 1;

    public required Sprite filling;
    public required Sprite frame;

    /// <summary>Drawn over everything on the cell, since a crowd hides the red filling.</summary>
    public required SceneObject corners;

    /// <summary>Lies around the hero's feet on his own cell, since his body hides the rest of it.</summary>
    public required Sprite floor;

    /// <summary>
    /// Replaces the corners on the hero's own cell. They come from afar and reach it together with the hit: he hides
    /// how much of it has filled up, and what only appears below a fight isn't noticed.
    /// </summary>
    public required Sprite closing;

    /// <summary>The upper two of them. They fade before he hides all but a stub of them.</summary>
    public required Sprite closingAbove;

    /// <summary>
    /// Shown for a heavy hit, on the hero's own cell alone: a boss strikes thirty at once, and on those it would hide
    /// how far they have filled up.
    /// </summary>
    public required SceneObject skull;

    /// <summary>How long it takes to fill up, unless the caller says otherwise.</summary>
    public float seconds = 0.6f;

    /// <summary>How many times as far apart as at the hit the closing corners are at first.</summary>
    public float farthest = 2;

    /// <summary>
    /// How long a cell that turns red while others are red already is brighter than they, and its corners larger.
    /// </summary>
    public float brightSeconds = 0.3f;

    Routine? _filling;
    Grid? _below;
    bool _isFresh;

    /// <summary>Null outside the room.</summary>
    internal Grid? Cell { get; private set; }

    /// <summary>The game time at which it has appeared.</summary>
    internal double Begun { get; private set; }

    /// <summary>The real time at which it has appeared.</summary>
    internal double ShownAt { get; private set; }

    /// <summary>The game time from which on the hit may come.</summary>
    internal double FullAt { get; private set; }

    /// <summary>
    /// The game time by which warnings on one cell are put in order. A hole that hurts for many seconds comes last, or
    /// it would hide every blow that lands there meanwhile.
    /// </summary>
    internal double ComesAt => Clock.IsOver(FullAt + LongestWhiteSeconds) ? double.PositiveInfinity : FullAt;

    /// <summary>Its hit comes at any moment.</summary>
    internal bool IsWhite => Clock.IsOver(FullAt - WhiteSeconds) && !Clock.IsOver(FullAt + LongestWhiteSeconds);

    /// <summary>Adds a skull, for a heavy hit.</summary>
    internal bool IsHeavy { private get; set; }

    internal bool OutlastsFight { get; private set; }

    /// <summary>
    /// Warns on that cell. What comes then spares a hero whose <see cref="Character.StruckGrid"/> is another one:
    /// attacks see to that themselves. Returns null outside the room, where nobody can stand.
    /// </summary>
    /// <param name="isHeavy"><inheritdoc cref="IsHeavy"/></param>
    /// <param name="outlastsFight">The hit comes even if the hero has won.</param>
    public static SceneObject? Show(
        Grid? cell,
        float fillSeconds,
        float secondsAfter = 0,
        bool isHeavy = false,
        bool outlastsFight = false
    )
    {
        if (cell?.GridTile is null)
            return null;
        SceneObject shown = Pool.Get(Game.Of<Content>().Get<Template>(TemplateName), new(cell.x, cell.y));
        DangerArea area = shown.Need<DangerArea>();
        area.IsHeavy = isHeavy;
        area.OutlastsFight = outlastsFight;
        area.Last(fillSeconds, secondsAfter);
        return shown;
    }

    protected override void Enabled()
    {
        Vector2Int place = RoomRngKeyUtility.ToGridPos(new(Object.Position, 0));
        Cell = GridRepository.Instance.GetGridAt(place);
        _below = GridRepository.Instance.GetGridAt(place.x, place.y - 1);
        (Begun, ShownAt) = (Clock.Time, Clock.RealTime);
        _isFresh = Game.Own<Red>().Begin(this);
        IsHeavy = OutlastsFight = false;
        Last(seconds);
    }

    protected override void Disabled()
    {
        Game.Own<Red>().End(this, Clock);
        (frame.flash, corners.LocalScale) = (0, Vector2.One);
    }

    // Corners would hide the face of whoever stands here, or on the cell below, from where his head reaches up.
    protected override void LateUpdate()
    {
        // Whoever has fallen can't step aside, and it would lie over him while all look at him.
        bool isSeen = GameManager.Instance.ActivePlayer is not { CurrentHp: < 1 },
            isHere = isSeen && Cell?.GridEntity is Player,
            // Two warnings on one cell would be read as one, and nobody could tell when the first blow comes.
            isNext = isSeen && Game.Own<Red>().LandsNext(this);
        frame.IsOn = filling.IsOn = isNext;
        floor.Object.IsOn = closing.Object.IsOn = isNext && isHere;
        if (_isFresh)
            Calm();
        filling.flash = floor.flash = closing.flash = IsWhite ? 1 : 0;
        corners.IsOn = isNext && Cell?.GridEntity is not Character && _below?.GridEntity is not Character;
        // Seen also behind a lighter blow: whoever takes that one would learn of the heavy one too late.
        skull.IsOn = IsHeavy && isHere;
        skull.LocalScale = new(1 + Beat * MathF.Abs(MathF.Sin((float)(Clock.Time % 1) * BeatsPerSecond * MathF.PI)));
    }

    /// <param name="secondsAfter">
    /// How much longer the full warning stays, for something that is still on its way.
    /// </param>
    public void Last(float fillSeconds, float secondsAfter = 0)
    {
        _filling?.Stop();
        FullAt = Clock.Time + fillSeconds;
        _filling = Run(Co_Fill(fillSeconds, secondsAfter));
    }

    void Calm()
    {
        float left = Math.Max(0, 1 - (float)(Clock.Time - Begun) / brightSeconds);
        frame.flash = Brightness * left;
        corners.LocalScale = new(1 + Jump * left);
        _isFresh = left > 0;
    }

    void Fill(float part)
    {
        filling.Object.LocalScale = new(float.Lerp(LeastSize, 1, part));
        closing.Object.LocalScale = new(float.Lerp(farthest, 1, part));
        closingAbove.tint = Color.White.WithAlpha(Math.Clamp((UpperGone - part) * 8, 0, 1));
    }

    IEnumerator Co_Fill(float fillSeconds, float secondsAfter)
    {
        double start = Clock.Time;
        while (!Clock.IsOver(start + fillSeconds))
        {
            Fill((float)(Clock.Time - start) / fillSeconds);
            yield return null;
        }
        Fill(1);
        if (secondsAfter > 0)
            yield return Wait.Seconds(secondsAfter);
        Pool.Return(Object);
    }
}
