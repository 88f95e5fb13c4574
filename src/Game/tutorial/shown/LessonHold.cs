using Engine;

/// <summary>
/// Holds what a lesson takes away from the player for a while: the game's time, the camera, the HUD and the hero's
/// keys. <see cref="Dispose"/> gives all of it back, however the lesson ends.
/// </summary>
public sealed class LessonHold(TutorialManager lessons) : IDisposable
{
    const float ZoomSeconds = 0.5f;

    Ref<PlayerController> _bound;
    bool _hasZoomed,
        _isOver;
    StillRoom? _veil;

    /// <summary>The popup through which the lesson leads.</summary>
    PopupUI? _led;

    /// <summary>Whether the lesson lets the hero charge his skill, which is taught late.</summary>
    public bool AllowsCharge => _bound.Now is { Allowed.Action: PlayerController.ActionType.HoldAndRelease };

    public void StopTime() => lessons.Clock.Pause(this);

    public void LetTimeRun() => lessons.Clock.Release(this);

    /// <summary>
    /// Lets the player steer only in one direction, and only with one kind of press; null for all kinds.
    /// </summary>
    /// <param name="way">With <see cref="Direction.Common"/>, which no key has, the hero stands still.</param>
    public void Allow(Direction way, PlayerController.ActionType? kind = null)
    {
        if (GameManager.Instance.ActivePlayer?.thisController is not { } keys)
            return;
        keys.SetInputRestriction(way, kind);
        _bound = keys;
    }

    public void Zoom(float times, float seconds)
    {
        _hasZoomed = true;
        if (seconds > 0)
            CameraController.Instance.ZoomTo(times, seconds);
        else
            CameraController.Instance.SetZoom(times);
    }

    public void RestoreZoom(float seconds = ZoomSeconds)
    {
        if (!_hasZoomed)
            return;
        _hasZoomed = false;
        CameraController.InstanceOrNone?.RestoreZoom(seconds);
    }

    /// <summary>Notes that the lesson leads through a popup. Then Escape doesn't close that popup.</summary>
    public void Lead(PopupUI popup) => _led = popup;

    public bool Leads(PopupUI popup) => !_isOver && _led == popup;

    /// <summary>Lays a veil over the room, until the lesson takes it away.</summary>
    public void Lay(StillRoom? veil)
    {
        if (_veil is { IsAlive: true } before)
            before.Leave();
        _veil = veil;
    }

    /// <summary>Lets the player steer freely again.</summary>
    public void Free()
    {
        _bound.Now?.SetInputRestriction(null, null);
        _bound = default;
    }

    public void Dispose()
    {
        if (_isOver)
            return;
        _isOver = true;
        LetTimeRun();
        Free();
        RestoreZoom();
        Lay(null);
        // A guide that belongs to no lesson stays.
        if (!lessons.Screen.IsStandaloneGuideActive)
        {
            lessons.Screen.HideGuide();
            lessons.Screen.FadeOutBlocker();
        }
        lessons.Screen.ShowHud();
    }
}
