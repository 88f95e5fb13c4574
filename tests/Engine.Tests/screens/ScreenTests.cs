/*
 * Tests two rules of screens: a group's fading reaches what lies below it in the tree, and time on
 * a canvas goes on while the game's clock is paused.
 */
using Engine;
using Xunit;

public sealed class ScreenTests : ScreenGame
{
    [Fact]
    public void What_burns_takes_all_that_lies_on_it()
    {
        Box card = Make("card", new Box { size = new(100, 100) });
        Group group = card.Object.Add<Group>();
        Make("picture", new Box { size = new(50, 50) }, card.Object).Object.Add<Image>();
        Make("beside", new Box { size = new(50, 50) }).Object.Add<Image>();
        var drawn = new SpriteList();
        group.burnt = 0.5f;
        Game.Screens.Layout();
        Game.Screens.Draw(drawn);
        // Half of 255 rounds to 128, read from the top byte of the tint; the picture beside the
        // card has no group above it and keeps 255.
        Assert.Equal([128u, 255u], drawn.Sprites.ToArray().Select(sprite => sprite.Tint >> 24));
    }

    [Fact]
    public void A_screen_lives_on_while_the_world_stands_still()
    {
        var rock = new SceneObject("rock");
        SceneObject coin = Make("coin", new Box()).Object,
            bubble = new("bubble") { UsesRealTime = false };
        bubble.Add<Canvas>();
        Game.Clock.Pause(this);
        foreach (SceneObject thing in (SceneObject[])[rock, coin, bubble])
        {
            thing.ScaleTo(2, 0.5f);
            thing.Add<Waiting>().After(0.5f, () => Calls.Add(thing.Name));
        }
        // Only coin hangs below a canvas that keeps real time: rock has none, and bubble has
        // switched it off.
        Game.Step(60);
        Assert.Equal(["coin"], Calls);
        Assert.Equal((1f, 2f, 1f), (rock.LocalScale.X, coin.LocalScale.X, bubble.LocalScale.X));
    }

    sealed class Waiting : Component;
}
