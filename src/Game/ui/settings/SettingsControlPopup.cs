using System.Collections;
using Engine;

/// <summary>How the hero is led. What concerns touch is kept at once, and shown as it was kept.</summary>
public sealed class SettingsControlPopup : PopupUI
{
    const float HeldStepSeconds = 0.05f;

    public required SettingSlider inputBuffer,
        padWidth,
        padHeight,
        padOpacity;
    public required SettingToggleSlot swipe;
    public required Button resetButton,
        positionLeftButton,
        positionResetButton,
        positionRightButton;
    public required ControllerAppearance pad;
    public required Box keys;

    protected override void Created()
    {
        base.Created();
        inputBuffer.slider.Changed += static sensitivity => InputBufferSettings.Threshold = 1 - sensitivity;
        padWidth.slider.Changed += static width => ControllerAppearanceSettings.Width = width;
        padHeight.slider.Changed += static height => ControllerAppearanceSettings.Height = height;
        padOpacity.slider.Changed += static opacity => ControllerAppearanceSettings.Opacity = opacity;
        foreach ((Button arrow, int way) in new[] { (positionLeftButton, -1), (positionRightButton, 1) })
        {
            arrow.Clicked += () => Move(way);
            arrow.Held += () => Run(Co_Move(arrow, way));
        }
        positionResetButton.Clicked += static () => ControllerAppearanceSettings.HorizontalOffset = 0;
        swipe.button.Clicked += () =>
        {
            SwipeInputSettings.Enabled = !SwipeInputSettings.Enabled;
            ShowAll();
        };
        resetButton.Clicked += () =>
        {
            InputBufferSettings.Threshold = 0;
            SwipeInputSettings.Enabled = false;
            ControllerAppearanceSettings.Reset();
            ShowAll();
        };
    }

    protected override void Enabled()
    {
        base.Enabled();
        ControllerAppearanceSettings.Changed += ShowPad;
        // A player with a mouse has keys, too.
        keys.Object.IsOn = Game.Own<LastHand>().Now != Hand.Finger;
        ShowAll();
    }

    protected override void Disabled()
    {
        ControllerAppearanceSettings.Changed -= ShowPad;
        base.Disabled();
    }

    IEnumerator Co_Move(Button arrow, int way)
    {
        while (arrow.IsHeldDown)
        {
            Move(way);
            yield return Wait.RealSeconds(HeldStepSeconds);
        }
    }

    /// <summary>The pad stops at the window's edge, and from there the way back begins.</summary>
    void Move(int way)
    {
        ControllerAppearanceSettings.HorizontalOffset =
            pad.MovedAside + way * ControllerAppearanceSettings.PositionStep;
        if (pad.MovedAside != ControllerAppearanceSettings.HorizontalOffset)
            ControllerAppearanceSettings.HorizontalOffset = pad.MovedAside;
    }

    void ShowAll()
    {
        ShowPad();
        inputBuffer.Show(1 - InputBufferSettings.Threshold);
        swipe.SetState(SwipeInputSettings.Enabled);
    }

    void ShowPad()
    {
        padWidth.Show(ControllerAppearanceSettings.Width);
        padHeight.Show(ControllerAppearanceSettings.Height);
        padOpacity.Show(ControllerAppearanceSettings.Opacity);
    }
}
