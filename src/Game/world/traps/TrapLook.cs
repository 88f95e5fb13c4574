using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// Tells what a trap is about to do. It sleeps, it warns half a second before it strikes, and it strikes. When the fight ends,
/// whatever it was about to do won't happen, and it looks so.
/// </summary>
public sealed class TrapLook : Component
{
    const float Swings = 11, FlashSeconds = 0.12f, Flash = 0.35f, WarningVolume = 0.8f, SoundRest = 0.1f;

    /// <summary>Its own picture is the sleeping trap.</summary>
    public required Sprite sprite;
    public required Picture ready;

    /// <summary>Left out, it strikes by something else than its looks.</summary>
    public Picture? strike;

    /// <summary>Heard once for all that warn together.</summary>
    public SoundClip? warning;

    /// <summary>So far it trembles while it warns, in cells.</summary>
    public float tremble = 0.015f;

    /// <summary>How long the blow is seen.</summary>
    public float strikeSeconds = 0.4f;

    Picture? _asleep;
    Vector2 _rest;
    double _since;
    Pose _pose;
    bool _isStill = true;

    enum Pose { Asleep, Ready, Strike }

    protected override void Created() => (_asleep, _rest) = (sprite.picture, sprite.Object.LocalPosition);

    protected override void Disabled() => Sleep();

    public void Warn()
    {
        Show(Pose.Ready, ready);
        SoundManager.InstanceOrNone?.PlaySFXDebounced(warning, Object.Position, SoundRest, WarningVolume, 0.4f);
    }

    public void Strike() => Show(Pose.Strike, strike ?? _asleep);

    public void Sleep()
    {
        Show(Pose.Asleep, _asleep);
        Settle();
    }

    protected override void LateUpdate()
    {
        if (_isStill) return;
        float seconds = (float)(Clock.Time - _since);
        sprite.flash = Flash * Math.Max(0, 1 - seconds / FlashSeconds);
        if (_pose == Pose.Ready) sprite.Object.LocalPosition = _rest + new Vector2(MathF.Sin(seconds * Swings * MathF.Tau) * tremble, 0);
        else if (seconds >= (_pose == Pose.Strike ? strikeSeconds : FlashSeconds)) Sleep();
    }

    void Show(Pose pose, Picture? picture)
    {
        (_pose, _since, _isStill, sprite.picture) = (pose, Clock.Time, false, picture);
        sprite.Object.LocalPosition = _rest;
    }

    void Settle()
    {
        _isStill = true;
        sprite.flash = 0;
    }
}
