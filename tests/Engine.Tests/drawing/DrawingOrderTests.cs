/*
 * Draws four bars and reads back the sequence of their sprites, identified by the red part of
 * their tint. The same objects are then switched, moved and given another parent, so each
 * expectation builds on the changes before it.
 */
using Engine;
using Xunit;

public sealed class DrawingOrderTests
{
    [Fact]
    public void Lower_rows_cover_higher_ones_and_equal_ones_keep_the_order_of_the_tree()
    {
        using var game = new Game(log: new TestLog());
        new SceneObject("camera").Add<Camera>();
        SceneObject near = Make("near", 7, 1), body = Make("body", 5, 2), shadow = Make("shadow", 5, 3), eye = Make("eye", 5, 4, body);
        Assert.Equal([2, 4, 3, 1], Seen());
        body.IsOn = false;
        Assert.Equal([3, 1], Seen());
        body.IsOn = true;
        Assert.Equal([2, 4, 3, 1], Seen());
        shadow.Place = 0;
        Assert.Equal([3, 2, 4, 1], Seen());
        // Near stands before body in the tree, so its new child eye now precedes body; near itself
        // stays last with order 7.
        eye.SetParent(near);
        Assert.Equal([3, 4, 2, 1], Seen());

        // The lowest byte of Tint is red, which Make set to the object's number.
        int[] Seen()
        {
            SpriteList sprites = new(), lights = new();
            game.Drawing.Draw(sprites, lights, 1);
            return [.. sprites.Sprites.ToArray().Select(sprite => (int)(sprite.Tint & 255))];
        }
    }

    static SceneObject Make(string name, int order, int red, SceneObject? below = null)
    {
        var thing = new SceneObject(name, below);
        thing.Add(new Bar { order = order, tint = new(red / 255f, 0, 0) });
        return thing;
    }
}
