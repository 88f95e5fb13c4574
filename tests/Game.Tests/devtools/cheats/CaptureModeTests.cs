/*
 * Checks the mode that takes the screens away for filming and the ways to bring them back: a call,
 * Escape held down, or three resting fingers. The constructor puts a CaptureMode into the stage
 * scene and waits until a run is on. Hide asks for the screens to go and waits until they have,
 * since open popups must close first. After that the tests compare the mode's own flag with the
 * canvas of the HUD.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class CaptureModeTests : IDisposable
{
    /// <summary>
    /// The number that works; the last case below adds one more to show that four fingers don't.
    /// </summary>
    const int Fingers = 3;

    readonly GameDriver _driver = GameDriver.Start("stage");
    readonly CaptureMode _capture;

    public CaptureModeTests()
    {
        _capture = _driver.Make(new CaptureMode());
        _driver.StepUntil(static () => Whereabouts.IsInRun, 5);
    }

    public void Dispose() => _driver.Dispose();

    static Canvas Hud => FixedCanvasManager.Instance.Object.Get<Canvas>();

    /// <summary>What the HUD had hidden itself stays hidden when it comes back.</summary>
    [Fact]
    public void The_screens_go_and_come_back_as_they_were()
    {
        // Neither 0 nor 1, so that a return to full or to none would be noticed.
        FixedCanvasManager.Instance.SetRootAlpha(0.5f);
        Popups.Open<SettingsPopupUI>();
        Popups.Open<GiveUpPopup>();
        _driver.Run(1);
        Hide();
        // Both popups are closed and play runs on at full speed.
        Assert.Equal(
            (null, false, 1),
            (UIManager.Instance.CurrentOpenPopup, GameManager.Instance.InGamePlayPauseCheck(), _driver.Game.Clock.Scale)
        );
        // A hidden screen must not catch touches either.
        Assert.False(_driver.Game.Screens.Covers(new(540, 300)));
        _capture.RestoreCaptureUi();
        Assert.Equal((false, 0.5f), (Hud.isHidden, Hud.Object.Get<Group>()?.alpha));
    }

    /// <summary>Whoever films a fight has to fight.</summary>
    [Fact]
    public void The_pad_steers_the_hero_without_being_seen()
    {
        VirtualController pad = _driver.Find<VirtualController>();
        _driver.Touch(1, new(540, 900)); // The pad comes at the first touch.
        _driver.Lift(1, new(540, 900));
        _driver.Run(0.5f);
        // Taken before the screens go, when the pad has appeared and its button has a place.
        Vector2 up = _driver.PlaceOf(pad.upButton);
        Hide();
        _driver.Touch(1, up);
        Assert.Equal(Direction.Up, pad.Held);
        _driver.Lift(1, up);
        Assert.Null(pad.Held);
    }

    [Fact]
    public void A_popup_that_will_not_close_keeps_the_screens()
    {
        SettingsPopupUI stubborn = Popups.Get<SettingsPopupUI>();
        // So slow that the popup is still closing when the 8 s below are over.
        stubborn.scaleOutDuration = stubborn.contentFadeOutDuration = 20;
        stubborn.Open();
        _driver.Run(1);
        // Not through Hide, which would wait for screens that never go.
        _capture.RequestCaptureUiHide();
        _driver.Run(8);
        Assert.Equal((false, false), (_capture.IsCaptureUiHidden, Hud.isHidden));
        Assert.Contains(_driver.Log.Warnings, line => line.Contains("the screens stay"));
    }

    /// <summary>A desktop has no fingers, and would stay blank.</summary>
    [Fact]
    public void Escape_held_for_a_second_brings_them_back()
    {
        Hide();
        // Half a second is too short to bring them back, and must not open a popup either.
        _driver.Press(Key.Escape, 0.5f);
        Assert.Equal((true, null), (_capture.IsCaptureUiHidden, UIManager.Instance.CurrentOpenPopup));
        _driver.Press(Key.Escape, 1.1f);
        Assert.False(_capture.IsCaptureUiHidden);
    }

    [Fact]
    public void Escape_brings_back_a_popup_that_came_meanwhile_before_it_closes_it()
    {
        Hide();
        SettingsPopupUI asked = Popups.Open<SettingsPopupUI>();
        _driver.Run(1);
        // The long press is used up by bringing the screens back, so the popup is still open; only
        // the next press closes it.
        _driver.Press(Key.Escape, 1.1f);
        _driver.Run(1);
        Assert.Equal((false, true), (_capture.IsCaptureUiHidden, asked.IsOpen));
        _driver.Press(Key.Escape);
        _driver.Run(1);
        Assert.False(asked.IsOpen);
    }

    /// <summary>
    /// Only the first case works. The others are too short, have a finger that moves 90, or have
    /// one finger too many.
    /// </summary>
    [Theory]
    [InlineData(1.1f, 0, Fingers, false)]
    [InlineData(0.9f, 0, Fingers, true)]
    [InlineData(1.1f, 90, Fingers, true)]
    [InlineData(1.1f, 0, Fingers + 1, true)]
    public void Three_fingers_that_rest_for_a_second_bring_them_back(
        float seconds,
        float drift,
        int fingers,
        bool staysHidden
    )
    {
        Hide();
        for (int finger = 1; finger <= fingers; finger++)
            _driver.Touch(finger, PlaceOf(finger));
        // The time is split in two so that a drift falls in the middle: 1.1 s is 0.55 before and
        // 0.55 after.
        _driver.Run(seconds / 2);
        // Finger 2 goes from (400, 900) to (490, 900) while the others rest.
        if (drift > 0)
            _driver.MoveFinger(2, PlaceOf(2) + new Vector2(drift, 0));
        _driver.Run(seconds / 2);
        // Even after the full second nothing comes back while the fingers are down; lifting them
        // does it.
        Assert.True(_capture.IsCaptureUiHidden);
        for (int finger = fingers; finger >= 1; finger--)
            _driver.Lift(finger, PlaceOf(finger));
        _driver.Run(0.05f);
        Assert.Equal((staysHidden, staysHidden), (_capture.IsCaptureUiHidden, Hud.isHidden));
    }

    /// <summary>
    /// Fingers 1 to 4 stand at 200, 400, 600 and 800, well apart on one line.
    /// </summary>
    static Vector2 PlaceOf(int finger) => new(200 * finger, 900);

    void Hide()
    {
        _capture.RequestCaptureUiHide();
        _driver.StepUntil(() => _capture.IsCaptureUiHidden, 5);
    }
}
