using Engine;

/// <summary>The dim: a dark image between a popup and what lies behind it.</summary>
public partial class PopupUI
{
    SceneObject? _backdrop;

    void PrepareDim()
    {
        if (dimImage is null)
            return;
        Box box = dimImage.Object.Need<Box>();
        box.fill = new(0, 0, 0, 0);
        box.Shift = default;
        dimImage.catches = true;
        // Several popups can share one dim. It belongs to the one that was shown last.
        DimClickCloser closer = dimImage.Object.Get<DimClickCloser>()
            ?? dimImage.Object.Add(new DimClickCloser { popup = this });
        closer.popup = this;
        closer.IsOn = dimClickToClose;
    }

    void SetDimVisible(bool visible, bool animate)
    {
        if (dimImage is not { } dim)
            return;
        Game.Tweens.Kill(dim);
        if (visible)
        {
            dim.Object.IsOn = true;
            SetAlpha(animate ? 0 : Math.Max(0, dimTargetAlpha));
            if (animate)
                Fade(dimTargetAlpha, dimFadeInDuration);
            return;
        }
        if (!dim.Object.IsOn)
            return;
        if (animate)
        {
            Fade(0, dimFadeOutDuration).OnCompleted(() => dim.Object.IsOn = false);
            return;
        }
        SetAlpha(0);
        dim.Object.IsOn = false;

        void SetAlpha(float alpha) => dim.tint = dim.tint.WithAlpha(alpha);
        Tween Fade(float to, float seconds) =>
            Game.Tweens.ValueTo(dim, () => dim.tint.A, SetAlpha, to, seconds).InRealTime(useUnscaledTime);
    }

    /// <summary>
    /// For a popup without a dim, and for one that closes, since its dim goes first: an invisible image keeps presses
    /// from what lies behind. Pressing it doesn't close the popup.
    /// </summary>
    void ShowBackdrop()
    {
        if (dimImage is not null && Stage != PopupStage.Closing || !TakesTaps)
            return;
        if (_backdrop is null)
        {
            _backdrop = new SceneObject("ModalRaycastBackdrop", Object);
            _backdrop.Add(new Box());
            _backdrop.Add<WindowFitter>();
            _backdrop.Add(new Image { tint = new Color(0, 0, 0, 0) });
            _backdrop.Place = 0;
        }
        _backdrop.IsOn = true;
    }
}
