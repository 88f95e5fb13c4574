/*
 * Binds sliders, arrows and a switch to static settings that take effect at once, with no step to
 * confirm them. Input goes into the settings, and ShowAll or ShowPad reads them back into the
 * controls. That can't run in a circle, since SettingSlider.Show doesn't raise the slider's
 * Changed. The handlers on the controls are added once, on creation, while the one on the settings
 * lasts only as long as the popup is enabled.
 */
using System.Collections;
using Engine;

/// <summary>The settings for steering the hero: the sensitivity, and the look and place of the touch pad.</summary>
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
        // Sensitivity is the reverse of the threshold: a slider at 0.8 stores 0.2, and ShowAll
        // turns it back into 0.8.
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
            // ShowPad covers only the pad's sliders, so sensitivity and swipe have to be shown
            // from here.
            ShowAll();
        };
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Paired with Disabled. The event is static: without the removal, each opening would add
        // another call, and a closed popup would still be called.
        ControllerAppearanceSettings.Changed += ShowPad;
        // A player who uses a mouse also has a keyboard.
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
            // Moves before it waits, so holding acts at once, then up to 20 times a second. The
            // wait is in real time because the game may be paused behind the settings.
            Move(way);
            yield return Wait.RealSeconds(HeldStepSeconds);
        }
    }

    /// <summary>
    /// Moves the touch pad aside. It stops at the edge of the window, and so does the stored value: otherwise the first
    /// steps back would seem to do nothing.
    /// </summary>
    void Move(int way)
    {
        // Counts from where the pad really is. If it can go 100 aside, a step of 10 from 95 asks
        // for 105, the pad stops at 100, and 100 is stored.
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
