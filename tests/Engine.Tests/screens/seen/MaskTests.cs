/*
 * Tests what Mask and Group do to all that lies below them: cutting, fading and leaving out what
 * is out of sight. Boxes from MakeSeen carry an image, so each shows up as a sprite once drawn. A
 * sprite's Clip is an index into the clip areas of its batch, where Z - X is the width; 2e6 is
 * what a sprite without a mask gets.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class MaskTests : ScreenGame
{
    [Fact]
    public void Groups_fade_and_masks_cut_what_lies_below_them()
    {
        Box view = Make("view", new Box { size = new(400, 400) });
        view.Object.Add<Mask>();
        view.Object.Add(new Group { alpha = 0.5f });
        SceneObject faded = MakeSeen("faded", new Box { size = new(900, 900) }, view.Object),
            own = MakeSeen("own", new Box { size = new(900, 900) }, view.Object);
        own.Add(new Group { alpha = 0.8f, ignoresParents = true });
        // With an order of its own it leaves the mask, but not the group.
        MakeSeen("front", new Box { size = new(900, 900) }, faded).Add(new Canvas { order = 9 });
        Game.Screens.Layout();
        var sprites = new SpriteList();
        Game.Screens.Draw(sprites);
        Vector4[] clips = Batch(sprites, 0).Clips;
        // The group's 0.5 * 255 rounds to 128; own ignores that group, so its 0.8 * 255 = 204
        // stays whole.
        Assert.Equal(
            [(128, 400f), (204, 400f), (128, 2e6f)],
            sprites
                .Sprites.ToArray()
                .Select(sprite => ((int)(sprite.Tint >> 24), clips[sprite.Clip].Z - clips[sprite.Clip].X))
        );
    }

    [Fact]
    public void Any_number_of_masks_cut_what_they_should()
    {
        for (int i = 0; i < 150; i++)
        {
            // Each mask has a width of its own, so a sprite with the wrong clip would break the
            // row of widths compared at the end.
            SceneObject view = Make("view", new Box { size = new(200 + i, 200) }).Object;
            view.Add<Mask>();
            Make("picture", new Box { size = new(900, 900) }, view).Object.Add<Image>();
        }
        Make("free", new Box { size = new(900, 900) }).Object.Add<Image>();
        Game.Screens.Layout();
        var sprites = new SpriteList();
        Game.Screens.Draw(sprites);
        var widths = new List<float>();
        for (int i = 0; i < sprites.BatchCount; i++)
        {
            (SpriteRecord[] some, Vector4[] clips) = Batch(sprites, i);
            // Clip indices count within one batch, which holds at most MostClips areas, so each
            // batch must be read with its own clips.
            Assert.InRange(clips.Length, 1, SpriteList.MostClips);
            widths.AddRange(some.Select(sprite => clips[sprite.Clip].Z - clips[sprite.Clip].X));
        }
        Assert.Equal([.. Enumerable.Range(200, 150), 2e6f], widths);
    }

    [Fact]
    public void What_no_mask_shows_is_neither_laid_out_nor_drawn()
    {
        Box view = Make("view", new Box { size = new(400, 400) }),
            content = Make("content", new Box { fill = Edges.Parse("0 0 0 -", null), fitHeight = true }, view.Object);
        view.Object.Add<Mask>();
        content.Object.Add(new LineLayout { vertical = true });
        SceneObject[] rows =
        [
            .. Enumerable
                .Range(0, 200)
                .Select(i => MakeSeen("row" + i, new Box { size = new(400, 100) }, content.Object)),
        ];
        foreach (SceneObject row in rows)
            Make("in", new Box { fitWidth = true }, row).Object.Add(new Measured(Calls));
        // A badge may hang far below its row, and be seen when the row isn't.
        MakeSeen("badge", new Box { at = Spot.Parse("bottom 0 -700", null), size = new(50, 50) }, rows[50]);
        var sprites = new SpriteList();
        // Four rows of 100 fill the view, and one that only touches its edge is drawn too: rows 0
        // to 4 make 5. Shifted by 3000, a row touches at either end, which makes 6.
        Assert.Equal(5, Seen(0));
        Assert.Equal(6, Seen(3000));
        // With the badge, whose row lies above the view.
        Assert.Equal(8, Seen(5600));
        Box far = rows[150].Children[0].Get<Box>();
        // Row 150 was out of view in all three rounds; asked for directly, its content must still
        // be laid out and stand in the middle of the row.
        far.LayoutNow();
        Assert.Equal(rows[150].Position, far.Object.Position);

        int Seen(float shift)
        {
            content.Shift = new(0, shift);
            Game.Screens.Layout();
            Calls.Clear();
            // The layout before this one settles the new shift; only this one is counted. Of 200
            // contents, just the few in or near the view may be measured.
            Game.Screens.Layout();
            sprites.Clear();
            Game.Screens.Draw(sprites);
            Assert.InRange(Calls.Count, 4, 8);
            return sprites.Sprites.Length;
        }
    }

    /// <summary>
    /// Copies both spans into arrays, since a span can neither stand in a tuple nor be captured by
    /// the lambdas that look up clips.
    /// </summary>
    static (SpriteRecord[] Sprites, Vector4[] Clips) Batch(SpriteList list, int number) =>
        (list.Batch(number, out ReadOnlySpan<Vector4> clips).ToArray(), clips.ToArray());

    SceneObject MakeSeen(string name, Box box, SceneObject below)
    {
        SceneObject made = Make(name, box, below).Object;
        made.Add<Image>();
        return made;
    }

    sealed class Measured(List<string> calls) : Component, IContent
    {
        /// <summary>
        /// Notes each call in the test's own list, whose length then tells how many contents a
        /// layout has asked.
        /// </summary>
        public Vector2 Preferred(float mostWidth)
        {
            calls.Add("measured");
            return Vector2.One;
        }
    }
}
