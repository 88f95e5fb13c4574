using System.Numerics;
using Engine;

/// <summary>
/// Shows the blessing of an altar: when the hero is near, its icon rises, the camera comes closer, and a text says what
/// it does.
/// </summary>
sealed class AltarFocus(BlessingAltarController altar, Alter view)
{
    const float ContinuedZoom = 0.9f,
        ContinuedSeconds = 2;

    /// <summary>Where the icon is while nobody is near.</summary>
    readonly Vector2 _rest = view.blessingIconRenderer.Object.LocalPosition;
    bool _isFocused,
        _hasZoomed;

    /// <summary>The blessing that this altar wants explained. Another altar's may be shown instead.</summary>
    BlessInstance? _explained;

    SceneObject Icon => view.blessingIconRenderer.Object;

    static BlessingInfoVisController? Words => PopupCanvasManager.InstanceOrNone?.blessingInfoVisController;

    public void Show(Bless blessing)
    {
        Stop();
        view.blessingIconRenderer.picture = blessing.itemIcon;
        view.blessingIconRenderer.tint = Color.White;
        Icon.LocalPosition = _rest;
        KarmaHiddenBlessingWorld.Configure(view.blessingIconRenderer, isBlessing: true);
        Icon.IsOn = view.particleEffect.IsOn = view.birthEffect.IsOn = true;
        view.oblivionEffectObject.IsOn = false;
    }

    /// <summary>Nothing is seen of the blessing any more. The camera stays where it is.</summary>
    public void Hide()
    {
        Stop();
        Icon.IsOn = view.particleEffect.IsOn = view.birthEffect.IsOn = view.oblivionEffectObject.IsOn = false;
        Explain(null);
    }

    /// <param name="isNear">Whether the icon is raised.</param>
    /// <param name="isExplained">Whether the text about the blessing is shown.</param>
    public void Follow(BlessInstance blessing, bool isNear, bool isExplained)
    {
        bool isHidden = KarmaHiddenBlessingWorld.ShouldHide;
        view.oblivionEffectObject.IsOn = !isHidden && blessing.ActiveTags.Contains(BlessTag.Oblivion);
        if (isNear && !_isFocused)
            Enter();
        else if (!isNear)
            Leave();
        Explain(isExplained && !isHidden ? blessing : null);
    }

    /// <summary>The hero has taken the blessing, so its icon rises and fades.</summary>
    public Tween Ascend()
    {
        Explain(null);
        if (_hasZoomed)
            CameraController.Instance.ZoomTo(1 / (altar.focusZoomFactor * ContinuedZoom), ContinuedSeconds);
        return Move(Icon.LocalPosition + new Vector2(0, altar.triggerIconLift), 0, altar.triggerFadeDuration);
    }

    /// <summary>Only the camera comes back. Nothing happens if it never came closer.</summary>
    public void ComeBack(float seconds)
    {
        if (!_hasZoomed)
            return;
        _hasZoomed = false;
        if (seconds > 0)
            CameraController.InstanceOrNone?.RestoreZoom(seconds);
        else
            CameraController.InstanceOrNone?.SetZoom(1);
    }

    void Enter()
    {
        _isFocused = true;
        Move(_rest + new Vector2(0, altar.focusIconLift), 1, altar.focusTweenDuration);
        altar.PlayFocusSound();
        if (!altar.adjustCameraOnFocus || altar.Waves is not null)
            return;
        _hasZoomed = true;
        CameraController.Instance.ZoomTo(1 / altar.focusZoomFactor, altar.cameraTweenDuration);
    }

    /// <summary>The hero has gone away: the icon sinks, and the camera comes back.</summary>
    void Leave()
    {
        if (_isFocused)
            Move(_rest, 1, altar.focusTweenDuration);
        _isFocused = false;
        ComeBack(altar.cameraTweenDuration);
    }

    void Stop()
    {
        _isFocused = false;
        altar.Game.Tweens.Kill(Icon);
    }

    Tween Move(Vector2 to, float alpha, float seconds)
    {
        altar.Game.Tweens.Kill(Icon);
        Vector2 from = Icon.LocalPosition;
        float before = view.blessingIconRenderer.tint.A;
        return altar
            .Game.Tweens.Run(Icon, seconds, part =>
            {
                Icon.LocalPosition = Vector2.Lerp(from, to, part);
                view.blessingIconRenderer.tint = Color.White.WithAlpha(float.Lerp(before, alpha, part));
            })
            .With(Ease.OutQuad);
    }

    /// <summary>
    /// All altars share one text. A hero between two of them reads about the blessing that he came to last, and when he
    /// leaves that one, about the other.
    /// </summary>
    void Explain(BlessInstance? blessing)
    {
        BlessInstance? before = _explained;
        _explained = blessing;
        if (blessing is not null)
        {
            if (before is null || Words?.Told is null)
                Words?.Show(blessing, altar.Object, altar.DrawsSign);
        }
        else if (before is not null && Words?.Told == before.BaseData)
            Words.Hide();
    }
}
