using System.Numerics;
using Engine;

/// <summary>
/// The film that new players see first. Its three scenes lie below each other on one strip, and the view falls from one
/// to the next. Everything in it is computed from the time alone.
/// </summary>
public sealed class OpeningFilm : Component
{
    public const float Seconds = 12.6f;

    /// <summary>When the view falls to the second and to the third scene, and how long each fall takes.</summary>
    internal const float FirstFall = 3.7f,
        SecondFall = 7.8f,
        FallSeconds = 1.5f;
    const float SceneHeight = 1920;

    public required Box strip;
    public required SleepingCamp camp;
    public required WakingGate gate;
    public required DyingLamps lamps;

    /// <summary>Says how to skip the film, once that is possible.</summary>
    public required Group skip;

    /// <summary>The dark before and after the film.</summary>
    public required Group veil;

    double _startedAt;

    /// <summary>From 0 to <see cref="Seconds"/>.</summary>
    float _at;

    public void Play()
    {
        _startedAt = Clock.RealTime;
        Show(0);
    }

    protected override void Update()
    {
        // A film that was skipped may end while it fades out.
        if (_at >= Seconds)
            return;
        Show((float)(Clock.RealTime - _startedAt));
        if (_at >= Seconds)
            Object.Need<FirstRunOpeningAnimationRelay>().NotifyOpeningAnimationComplete();
    }

    void Show(float seconds)
    {
        _at = Math.Min(seconds, Seconds);
        // A higher window sees more night around each scene, and never two at once for longer than the fall.
        float height = Game.Screens.Window.Size.Y;
        // Rounding makes some windows a trace higher than they are.
        bool isHigh = height > SceneHeight + 1;
        Put(gate, -height);
        Put(lamps, -2 * height);
        float way = Ease.InOutSine.At(Part(FirstFall, FallSeconds)) + Ease.InOutSine.At(Part(SecondFall, FallSeconds));
        strip.Shift = new Vector2(0, way * height + camp.Tremble(_at));
        camp.Show(_at);
        gate.Show(_at, isHigh);
        lamps.Show(_at, isHigh);
    }

    /// <summary>
    /// How dark the upper end of a scene is. It is black while the view falls to the scene, and clears up once that end
    /// is out of sight. In a high window it stays in sight, and black.
    /// </summary>
    internal static float NightAbove(float at, float fall, bool isHigh)
    {
        const float EdgeSeconds = 1.2f,
            DawnSeconds = 0.9f;
        return isHigh ? 1 : 1 - Math.Clamp((at - fall - EdgeSeconds) / DawnSeconds, 0, 1);
    }

    static void Put(Component scene, float y)
    {
        Box box = scene.Object.Need<Box>();
        box.at = new(box.at.Anchor, new(0, y));
    }

    float Part(float from, float length) => Math.Clamp((_at - from) / length, 0, 1);
}
