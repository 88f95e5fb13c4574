using System.Numerics;
using Engine;

/// <summary>
/// Tells what a trap is about to do: it sleeps, it warns, and it strikes. When the fight ends, whatever it was about to
/// do won't happen, and it looks so.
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

    /// <summary>The picture that the file gives this sprite is the sleeping trap.</summary>
    public required Sprite sprite;
    public required Picture ready;

    /// <summary>Left out where something else than the picture shows the blow.</summary>
    public Picture? strike;

    /// <summary>Pictures that follow each other while the trap strikes.</summary>
    public Picture[] turning = [];

    /// <summary>Heard once for all that warn together.</summary>
    public SoundClip? warning;

    /// <summary>How far it trembles while it warns, in cells.</summary>
    public float tremble = 0.015f;

    /// <summary>How long the blow is seen; 0 until the trap is told to sleep.</summary>
    public float strikeSeconds = 0.4f;

    Picture? _asleep,
        _shown;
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

    public void Strike() => Show(Pose.Strike, strike ?? _asleep);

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
