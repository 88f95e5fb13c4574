/*
 * Counts the sprites of a tiled image while its object is scaled: 100 by 100 takes 2 * 2 tiles of
 * 50, half the width squeezes them without dropping any, and zero on either axis draws none.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ImageTests : ScreenGame
{
    [Fact]
    public void Tiles_are_squeezed_with_their_screen_even_to_nothing()
    {
        var stone = new Picture("stone", new(0, 0, 50, 50), new PagePiece { Width = 50, Height = 50 }, null, null);
        SceneObject wall = Make("wall", new Box { size = new(100, 100) }).Object;
        wall.Add(new Image { picture = stone, kind = ImageKind.Tiled });
        var drawn = new SpriteList();
        Assert.Equal(4, Tiles(Vector2.One));
        Assert.Equal(4, Tiles(new(0.5f, 1)));
        Assert.Equal(0, Tiles(new(0, 1)));
        Assert.Equal(0, Tiles(new(1, 0)));
        // Nothing of the zero scale may stick: the tiles must come back.
        Assert.Equal(4, Tiles(Vector2.One));

        int Tiles(Vector2 scale)
        {
            wall.LocalScale = scale;
            Game.Screens.Layout();
            drawn.Clear();
            Game.Screens.Draw(drawn);
            return drawn.Sprites.Length;
        }
    }
}
