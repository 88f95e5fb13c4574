using Engine;

/// <summary>How the hero is led. What concerns touch is kept at once, and shown as it was kept.</summary>
public sealed class SettingsControlPopup : PopupUI
{
    public required SettingSlider inputBuffer, padWidth, padHeight, padOpacity;
    public required SettingToggleSlot swipe;
    public required Button resetButton, positionLeftButton, positionResetButton, positionRightButton;
    public required Box keys;

    protected override void Created()
    {
        base.Created();
        inputBuffer.slider.Changed += static sensitivity => InputBufferSettings.Threshold = 1 - sensitivity;
        padWidth.slider.Changed += static width => ControllerAppearanceSettings.Width = width;
        padHeight.slider.Changed += static height => ControllerAppearanceSettings.Height = height;
        padOpacity.slider.Changed += static opacity => ControllerAppearanceSettings.Opacity = opacity;
        positionLeftButton.Clicked += static () => ControllerAppearanceSettings.HorizontalOffset -= ControllerAppearanceSettings.PositionStep;
        positionRightButton.Clicked += static () => ControllerAppearanceSettings.HorizontalOffset += ControllerAppearanceSettings.PositionStep;
        positionResetButton.Clicked += static () => ControllerAppearanceSettings.HorizontalOffset = 0;
        swipe.button.Clicked += () =>
        {
            SwipeInputSettings.Enabled = !SwipeInputSettings.Enabled;
            ShowAll();
        };
        resetButton.Clicked += () =>
        {
            (InputBufferSettings.Threshold, SwipeInputSettings.Enabled) = (0, false);
            ControllerAppearanceSettings.Reset();
            ShowAll();
        };
    }

    protected override void Enabled()
    {
        base.Enabled();
        ControllerAppearanceSettings.Changed += ShowPad;
        keys.Object.IsOn = Game.Own<LastHand>().Now == Hand.Keys;
        ShowAll();
    }

    protected override void Disabled()
    {
        ControllerAppearanceSettings.Changed -= ShowPad;
        base.Disabled();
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
