/*
 * Checks that WhenWide swaps the picture of the Image beside it in a wide window and puts back the
 * one it found, even if that was null.
 */
using Engine;
using Xunit;

public sealed class WhenWideTests : ScreenGame
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_wide_window_has_its_own_picture_and_gives_the_usual_one_back(bool hasUsual)
    {
        var wide = new Picture("wide", default, null, null, null);
        Picture? usual = hasUsual ? new("usual", default, null, null, null) : null;
        Image image = Make("image", new Box()).Object.Add(new Image { picture = usual });
        image.Object.Add(new WhenWide { wideImage = wide });
        Show(left: -1000);
        Assert.Same(wide, image.picture);
        Show(left: 0);
        Assert.Same(usual, image.picture);
    }

    /// <summary>
    /// Widens the window evenly on both sides: left = -1000 gives 1080 + 2000 = 3080.
    /// </summary>
    void Show(float left)
    {
        Game.Screens.Window = new(new(left, 0), new(1080 - 2 * left, 1920));
        Game.Step();
        Game.Step();
    }
}
