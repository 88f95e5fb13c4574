using System.Numerics;
using Engine;

/// <summary>
/// Shows what a trap is doing: it sleeps, warns or strikes. When the fight ends, a trap that was about to strike won't,
/// so it looks asleep at once.
/// </summary>
public sealed class TrapLook : Component
{
    const float Swings = 11,
        PicturesPerSecond = 30,
        FlashSeconds = 0.12f,
        Flash = 0.35f,
        WarningVolume = 0.8f,
        WarningSpatialBlend = 0.4f,
        SoundRest = 0.1f;

    /// <summary>The picture that the file gives this sprite shows the sleeping trap.</summary>
    public required Sprite sprite;
    public required Picture ready;

    /// <summary>
    /// Only traps that call <see cref="Strike"/> have one. Of the others something else is seen then, such as a shot.
    /// </summary>
    public Picture? strike;

    /// <summary>Pictures that are shown in turn while the trap strikes, instead of a single one.</summary>
    public Picture[] turning = [];

    /// <summary>Played only once if several traps warn at the same moment.</summary>
    public SoundClip? warning;

    /// <summary>How far the trap trembles while it warns, in cells.</summary>
    public float tremble = 0.015f;

    /// <summary>How long the strike is shown. 0 shows it until the trap is told to sleep.</summary>
    public float strikeSeconds = 0.4f;

    Picture? _asleep;

    /// <summary>The picture of the current pose.</summary>
    Picture? _shown;
    RoomController? _room;
    Vector2 _rest;
    double _since;
    Pose _pose;

    enum Pose
    {
        Asleep,
        Ready,
        Strike,
    }

    public void Warn()
    {
        Show(Pose.Ready, ready);
        SoundManager.Instance.PlaySFXDebounced(warning, Object.Position, SoundRest, WarningVolume, WarningSpatialBlend);
    }

    public void Strike() => Show(Pose.Strike, strike);

    public void Sleep()
    {
        if (_pose != Pose.Asleep)
            Show(Pose.Asleep, _asleep);
    }

    protected override void Created()
    {
        _asleep = sprite.picture;
        _rest = sprite.Object.LocalPosition;
    }

    protected override void Enabled() => _room = Object.GetInParents<RoomController>(alsoInactive: true);

    protected override void Disabled() => Sleep();

    protected override void LateUpdate()
    {
        if (_pose == Pose.Asleep)
            return;
        float seconds = (float)(Clock.Time - _since);
        if (_pose == Pose.Strike && strikeSeconds > 0 && seconds >= strikeSeconds)
        {
            Sleep();
            return;
        }
        bool isAwake = TrapCombatState.IsActiveCombat(_room);
        sprite.picture =
            !isAwake ? _asleep
            : _pose == Pose.Strike && turning.Length > 0 ? turning[(int)(seconds * PicturesPerSecond) % turning.Length]
            : _shown;
        sprite.flash = isAwake ? Flash * Math.Max(0, 1 - seconds / FlashSeconds) : 0;
        sprite.Object.LocalPosition =
            isAwake && _pose == Pose.Ready
                ? _rest + new Vector2(MathF.Sin(seconds * Swings * MathF.Tau) * tremble, 0)
                : _rest;
    }

    void Show(Pose pose, Picture? picture)
    {
        _pose = pose;
        _since = Clock.Time;
        _shown = picture;
        sprite.picture = picture;
        sprite.flash = 0;
        sprite.Object.LocalPosition = _rest;
    }
}
