/*
 * Checks that a FigureImage whose picture is set or replaced after it was added moves in step with
 * one that had it from the start. Drawn calls Draw on each image directly, with a fixed area, so
 * the layout plays no part.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class FigureImageTests(BakedArt baked) : ScreenGame
{
    [Fact]
    public void A_figure_that_is_set_late_moves_like_one_from_the_file()
    {
        Picture warrior = baked.Book["heroes/warrior"];
        FigureImage usual = Show(warrior),
            late = Show(null),
            another = Show(baked.Book["bosses/astra-golem"]);
        late.picture = another.picture = warrior;
        Game.Step();
        SpriteRecord[] first = Drawn(usual);
        Game.Step(Clock.StepsPerSecond / 2);
        // Without this, the comparisons below would also hold for figures that stand still.
        Assert.NotEqual(first, Drawn(usual));
        Assert.Equal(Drawn(usual), Drawn(late));
        Assert.Equal(Drawn(usual), Drawn(another));
    }

    FigureImage Show(Picture picture) => Make("figure", new Box()).Object.Add(new FigureImage { picture = picture });

    static SpriteRecord[] Drawn(FigureImage image)
    {
        var list = new SpriteList();
        image.Draw(list, new(Vector2.Zero, new(400, 400)), Matrix3x2.Identity, 1);
        return list.Sprites.ToArray();
    }
}
