using System.Globalization;
using System.Numerics;
using Engine;

/// <summary>
/// Name, life and clock of a boss, across the whole width of the screen. Life that he loses bursts off the bar, and
/// stays visible as a pale stretch for a while. The camera is told where the bar lies, so that nobody fights hidden
/// behind it.
/// </summary>
public sealed class BossBar : Component
{
    /// <summary>
    /// How much of the bar the pale stretch loses in a second: the heavier the blow, the longer it is seen.
    /// </summary>
    const float DrainSpeed = 0.6f,
        DrainDelaySeconds = 0.5f;
    const float CutHeight = 1 / 2.2f,
        CutRiseSeconds = 0.2f,
        CutRise = 4,
        CutCloseSeconds = 0.1f;
    const float LastSeconds = 10,
        BeatScale = 0.25f;

    /// <summary>From 0 to 1.</summary>
    public required Slider life,
        lost;
    public required Text bossName,
        time;
    public required Box clock;

    /// <summary>Says before the clock what comes when it runs out.</summary>
    public required Box rage;
    public required Group group;
    public required FigureImage portrait;

    /// <summary>The piece that a blow cuts off the bar.</summary>
    public required Template bossHpCutSilver;
    public Color hurry = Color.White;

    double _drainsFrom;
    int? _shown;

    /// <summary>Whose life it shows.</summary>
    public SceneObject? Owner { get; set; }

    /// <summary>
    /// What reaches down furthest: the clock of a raid, which hangs below the bar, or else the bar itself.
    /// </summary>
    SceneObject Lowest => FixedCanvasManager.Instance.raidClock is { IsActive: true } clock ? clock.Object : Object;

    public void ShowName(TextRecord? name)
    {
        Texts texts = Game.Of<Texts>();
        bossName.WriteBy(() => name is null ? "" : texts.Of(name));
    }

    /// <summary>Fills the bar for a boss who has all his life. His clock is seen once it has a time to show.</summary>
    public void Begin(Picture? figure)
    {
        portrait.picture = figure;
        life.Set(1);
        lost.Set(1);
        time.Value = "";
        rage.Object.IsOn = false;
        _shown = null;
    }

    public void Appear(float seconds)
    {
        Object.IsOn = true;
        group.ShowAt(0);
        group.FadeTo(1, seconds);
    }

    /// <summary>Both numbers are shares of his full life.</summary>
    public void ShowLife(float part, float before)
    {
        life.Set(part);
        if (part < before)
            Cut(part, before);
    }

    /// <param name="endsInRage">Otherwise the hero has lost by then, and has been told so at the entrance.</param>
    public void ShowTime(float seconds, bool endsInRage)
    {
        rage.Object.IsOn = endsInRage && seconds > 0;
        // Rounded up, so that it says 0:00 only at the end.
        int whole = (int)MathF.Ceiling(seconds);
        if (whole != _shown)
        {
            _shown = whole;
            time.Value = string.Create(CultureInfo.InvariantCulture, $"{whole / 60}:{whole % 60:00}");
        }
        // In the last seconds the clock swells once a second, and shrinks again more slowly.
        bool isHurried = seconds is > 0 and < LastSeconds;
        time.color = isHurried ? hurry : null;
        clock.Object.LocalScale = new(isHurried ? 1 + BeatScale * MathF.Pow(seconds % 1, 4) : 1);
    }

    protected override void Enabled() => lost.Set(life.value);

    protected override void Disabled() => MakeRoom(null, null);

    protected override void Update()
    {
        clock.Object.IsOn = time.Value.Length > 0;
        if (lost.value == life.value)
            _drainsFrom = Clock.Time + DrainDelaySeconds;
        else if (lost.value < life.value)
            lost.Set(life.value);
        else if (Clock.IsOver(_drainsFrom))
            lost.Set(Math.Max(life.value, lost.value - DrainSpeed * Clock.Delta));
    }

    protected override void LateUpdate() => MakeRoom(Lowest.Need<Box>().AreaOnCanvas, Owner);

    static void MakeRoom(Area? bar, SceneObject? boss)
    {
        if (CameraController.TryGetInstance(out CameraController? camera))
            (camera.Bar, camera.Boss) = (bar, boss);
    }

    /// <summary>Cuts a piece off the bar: as wide as the lost life, and where that was.</summary>
    void Cut(float part, float before)
    {
        if (!Object.IsActive)
            return;
        Vector2 whole = life.Object.Need<Box>().Size;
        SceneObject cut = Pool.GetIn(bossHpCutSilver, life.Object);
        Box box = cut.Need<Box>();
        box.size = new((before - part) * whole.X, whole.Y * CutHeight);
        box.Shift = new((part + before - 1) / 2 * whole.X, 0);
        cut.Place = int.MaxValue;
        Game.Tweens.Sequence(cut)
            .Append(cut.ScaleTo(new Vector2(1, CutRise), CutRiseSeconds))
            .Append(cut.ScaleTo(new Vector2(0, CutRise), CutCloseSeconds))
            .OnCompleted(() => Pool.Return(cut));
    }
}
