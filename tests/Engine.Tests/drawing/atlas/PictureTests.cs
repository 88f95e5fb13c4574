/*
 * Compares baked pictures with the source drawings they were made from, using the shared BakedArt.
 * Still pictures and posed figures are rendered both ways and judged by the share of differing
 * pixels. Sizes and slices are checked by numbers alone, against the drawing's view box and the
 * art folder's slices.
 */
using System.Xml.Linq;
using Engine;
using SkiaSharp;
using Xunit;

public sealed class PictureTests(BakedArt baked)
{
    [Fact]
    public void Baked_pictures_look_as_they_were_drawn()
    {
        Assert.All(baked.Art.Pictures, source =>
        {
            XDocument drawing = source.Read();
            var list = new SpriteList();
            baked.Book[source.Name].Draw(list, new Look());
            double different = BakedArt.Difference(
                SvgDrawing.ViewBox(drawing),
                canvas => canvas.Draw(drawing),
                canvas => baked.Draw(canvas, list.Sprites)
            );
            // The name is in the message because Assert.All goes through the whole collection and
            // reports the failures together.
            Assert.True(different < 2, $"{source.Name}: {different:0.00} % differ");
        });
    }

    [Theory]
    [InlineData("heroes/warrior")]
    [InlineData("enemies/ice-slime")]
    [InlineData("enemies/bat")]
    [InlineData("enemies/worm")]
    public void Parts_move_as_their_groups_would_in_the_drawing(string name)
    {
        SourcePicture source = Find(name);
        // Moving parts can leave the drawing's own box, so both sides are rendered in a wider one.
        // It must be the same box for both, or the pixels would not line up.
        SKRect box = Strip.Wider(SvgDrawing.ViewBox(source.Read()));
        FigureDrawing figure = baked.Book[name].Figure;
        var list = new SpriteList();
        var moments = new List<double>();
        foreach (Clip clip in figure.Build.Clips.Values)
        foreach (float time in new[] { clip.Length * 0.3f, clip.Length * 0.5f, clip.Length * 0.6f })
        {
            PartPose root = clip.PoseOf(FigureBuild.Root, time);
            // BakedArt.Draw ignores a sprite's tint, so a faded or flashing moment would differ
            // even with each part in its place. At least one moment must remain, since Average
            // throws on an empty list.
            if (root.Alpha < 1 || root.Flash > 0)
                continue;
            // The list is reused; without clearing, the parts of earlier moments would be drawn
            // too.
            list.Clear();
            figure.Draw(list, new FigurePose { Clip = clip, Time = time }, new Look());
            moments.Add(
                BakedArt.Difference(
                    box,
                    canvas => Strip.DrawPose(canvas, source, figure.Build, clip, time, box),
                    canvas => baked.Draw(canvas, list.Sprites)
                )
            );
        }
        // Flattened pixels are softer than flattened shapes, so single moments differ by up to 8 %. A part 5 units off
        // gives 10 % on average.
        Assert.InRange(moments.Average(), 0, 3);
    }

    [Fact]
    public void Sizes_and_slices_are_known_without_a_window()
    {
        foreach (string name in (string[])["ui/green-button", "props/pot", "icons/key"])
        {
            SourcePicture source = Find(name);
            SKRect drawn = SvgDrawing.ViewBox(source.Read());
            Picture picture = baked.Book[name];
            Assert.Equal(new PictureBox(drawn.Left, drawn.Top, drawn.Width, drawn.Height), picture.Box);
            PagePiece pixels = picture.Sprite.Value;
            // Page edges are in pixels and the view box is in drawing units, so the width is
            // scaled before comparing.
            Assert.Equal(drawn.Width * Cutter.PixelsPerUnit(source), pixels.Right - pixels.Left);
        }
        // Slices may be listed under a shorter name than the picture's: the green button takes
        // those of ui/button, the epic slot those of ui/slot.
        Assert.Equal(baked.Art.Slices["ui/button"], baked.Book["ui/green-button"].Slices);
        Assert.Equal(baked.Art.Slices["ui/slot"], baked.Book["ui/slot-epic"].Slices);
    }

    /// <summary>
    /// Single throws if the name is missing or occurs twice.
    /// </summary>
    SourcePicture Find(string name) => baked.Art.Pictures.Single(picture => picture.Name == name);
}
