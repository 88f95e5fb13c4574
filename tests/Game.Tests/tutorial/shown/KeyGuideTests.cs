/*
 * Shows the KeyUp guide before each test and checks when its finger becomes visible and how the
 * window's shape changes the size of its key cap.
 */
using Engine;
using Xunit;

public sealed class KeyGuideTests : IDisposable
{
    readonly RunRoom _run = new();

    public KeyGuideTests() => Show();

    GameDriver Driver => _run.Driver;
    KeyGuide Guide => Driver.Game.Scenes.Find<KeyGuide>();

    public void Dispose() => _run.Dispose();

    /// <summary>In the first lesson it lay on the hero's face before.</summary>
    [Fact]
    public void The_hand_is_seen_only_once_it_has_found_its_place()
    {
        Assert.False(Guide.finger.IsActive);
        Driver.Run(0.1f);
        Assert.True(Guide.finger.IsActive);
        // Showing the guide again hides the finger again, until its place has been found anew.
        Show();
        Assert.False(Guide.finger.IsActive);
    }

    [Fact]
    public void The_letter_of_a_key_is_larger_in_a_wide_window()
    {
        Driver.Press(Key.W);
        Box cap = Guide.cap;
        // The tall window is measured twice: the size must also go back from 1.4 to 1.
        Assert.Equal((1, 1.4f, 1), (ScaleIn(1080, 1920), ScaleIn(1280, 720), ScaleIn(1080, 1920)));

        float ScaleIn(int width, int height)
        {
            Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
            Driver.Run(0.1f);
            Assert.True(cap.IsActive);
            return cap.Object.LocalScale.X;
        }
    }

    void Show() =>
        Driver
            .Find<PopupCanvasManager>()
            .tutorialBlocker.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyUp, isBlocking: false);
}
