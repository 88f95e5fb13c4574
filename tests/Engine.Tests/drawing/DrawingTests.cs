/*
 * Runs bars, particles, lights and canvas images through the engine without a window and inspects
 * the resulting sprite lists or light values. Where order matters, a sprite carries its identity
 * in its tint. Tests that need a world make a Game first, because scene objects are created
 * without being handed one, and dispose of it at the end. Particle tests use a seeded chance so
 * that runs repeat.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class DrawingTests
{
    [Fact]
    public void Higher_orders_cover_lower_ones_and_equal_ones_keep_the_order_of_the_tree()
    {
        // Each is drawn in a colour of its own, by which it is found again.
        string[] names = ["near", "body", "shadow", "eye"];
        using var game = new Game(log: new TestLog());
        new SceneObject("camera").Add<Camera>();
        SceneObject near = Make("near", 7, 0),
            body = Make("body", 5, 1),
            shadow = Make("shadow", 5, 2),
            eye = Make("eye", 5, 3, body);
        Assert.Equal("body eye shadow near", Seen());
        body.IsOn = false;
        Assert.Equal("shadow near", Seen());
        body.IsOn = true;
        Assert.Equal("body eye shadow near", Seen());
        // Place 0 puts shadow ahead of its siblings, so among the objects of order 5 it is now
        // drawn first and covered by the others.
        shadow.Place = 0;
        Assert.Equal("shadow body eye near", Seen());
        // Eye leaves body for near, which comes earlier in the tree, so eye is drawn before body.
        // The parent's order 7 is not passed on: eye keeps its own 5.
        eye.SetParent(near);
        Assert.Equal("shadow eye body near", Seen());

        string Seen()
        {
            SpriteList sprites = new(),
                lights = new();
            game.Drawing.Draw(sprites, lights, new(1080, 1920));
            // Red is the lowest byte of Tint and holds the index into names.
            return string.Join(' ', sprites.Sprites.ToArray().Select(sprite => names[sprite.Tint & 255]));
        }
    }

    /// <summary>
    /// The sprite reaches 50 to each side of its centre. At -49 it ends at 1, inside the window; at
    /// -51 it ends at -1, outside. At 1129 and 1969 it begins at 1079 and 1919, just inside, while
    /// 1971 begins at 1921, below the window.
    /// </summary>
    [Theory]
    [InlineData(-49, -49, 1)]
    [InlineData(-51, 500, 0)]
    [InlineData(1129, 1969, 1)]
    [InlineData(500, 1971, 0)]
    public void Only_what_reaches_into_the_window_is_kept(float x, float y, int kept)
    {
        var sprites = new SpriteList { Window = new CanvasFit(540, 960).Window };
        sprites.Add(SpriteRecord.Upright(x, y, 100, 100));
        Assert.Equal(kept, sprites.Sprites.Length);
    }

    [Fact]
    public void Particles_glow_with_pictures_and_without()
    {
        var spark = new Picture("spark", default, new PagePiece(), slices: null, figure: null);
        Assert.Equal((255, 255), (Glow(spark), Glow()));

        // Makes one long-lived particle and returns the Additive value of its sprite.
        // Assert.Single also fails if the cloud draws nothing, which an effect without pictures
        // might otherwise do unnoticed.
        static int Glow(params Picture[] pictures)
        {
            var effect = new ParticleEffect
            {
                burst = 1,
                life = new(9, 9),
                additive = true,
                pictures = pictures,
            };
            var cloud = new ParticleCloud(effect, new SeededChance(1));
            cloud.Step(1, default);
            var sprites = new SpriteList();
            cloud.Draw(sprites, Matrix3x2.Identity, 1, Color.White);
            return Assert.Single(sprites.Sprites.ToArray()).Additive;
        }
    }

    [Theory]
    [InlineData(false, 1, 0)]
    [InlineData(true, 0, 1)]
    public void Sparks_fly_as_their_object_is_turned_if_they_shall(bool turns, float x, float y)
    {
        using var game = new Game(log: new TestLog());
        game.Add<IChance>(new SeededChance(1));
        var ahead = new ParticleEffect
        {
            burst = 1,
            life = new(9, 9),
            speed = new(1, 1),
            angle = new(0, 0),
        };
        Particles flying = new SceneObject("sparks").Add(new Particles { effect = ahead, turnsWithObject = turns });
        flying.Object.Angle = 90;
        // After one second at speed 1 and angle 0 the spark is one unit from its start: at (1, 0),
        // or at (0, 1) if it follows the object's turn of 90 degrees.
        game.Step(Clock.StepsPerSecond);
        var (list, view) = (new SpriteList(), new View(default, 100));
        flying.Draw(list, view);
        Vector2 seen = new(list.Sprites[0].X, list.Sprites[0].Y);
        // ToList turns the expected world position into list units, in which the sprite is placed;
        // being less than one such unit off is allowed.
        Assert.True(Vector2.Distance(view.ToList(new(x, y)), seen) < 1);
    }

    [Fact]
    public void Sparks_that_are_stopped_have_ended_even_when_none_was_in_the_air()
    {
        using var game = new Game(log: new TestLog());
        game.Add<IChance>(new SeededChance(1));
        var rare = new ParticleEffect { perSecond = 1, life = new(0.1f, 0.1f) };
        Particles sparks = new SceneObject("sparks").Add(new Particles { effect = rare });
        int ended = 0;
        sparks.Ended += () => ended++;
        // One and a half seconds at one spark per second leave a gap: a spark born at second 1 is
        // gone by 1.1. An empty moment between sparks must not count as the end.
        game.Step(Clock.StepsPerSecond * 3 / 2);
        Assert.Equal(0, ended);
        sparks.Stop();
        // Two steps, not one, so that an event raised again on a later step would be caught.
        game.Step(2);
        Assert.Equal(1, ended);
    }

    [Fact]
    public void A_whole_room_that_comes_at_once_is_put_in_order()
    {
        using var game = new Game(log: new TestLog());
        new SceneObject("camera").Add<Camera>();
        for (int i = 0; i < 3000; i++)
        {
            // 7 and 3000 share no factor, so each order from 0 to 2999 comes up exactly once, but
            // scattered. Red holds the order's low byte and green the next: 2999 becomes 183 and
            // 11, and 11 * 256 + 183 gives 2999 back.
            int order = i * 7 % 3000;
            new SceneObject("new").Add(
                new Bar { order = order, tint = new(order % 256 / 255f, order / 256 / 255f, 0) }
            );
        }
        SpriteList sprites = new(),
            lights = new();
        game.Drawing.Draw(sprites, lights, new(1080, 1920));
        Assert.Equal(
            Enumerable.Range(0, 3000),
            sprites.Sprites.ToArray().Select(sprite => (int)(sprite.Tint & 0xffff))
        );
    }

    [Fact]
    public void A_bar_that_is_not_empty_can_be_seen()
    {
        using var game = new Game(log: new TestLog());
        new SceneObject("camera").Add<Camera>();
        foreach (float length in (float[])[0, 0.01f, 0.1f, 0.2f])
            new SceneObject("bar").Add(new Bar { size = new(length, 0.1f), leastLength = 0.1f });
        SpriteList sprites = new(),
            lights = new();
        game.Drawing.Draw(sprites, lights, new(1080, 1920));
        float[] drawn = [.. sprites.Sprites.ToArray().Select(static sprite => sprite.RightX)];
        // Three sprites are left of four bars. Length 0 draws nothing, 0.01 is stretched to the
        // least length 0.1, and 0.1 and 0.2 keep theirs, hence 1, 1 and 2 relative to the first.
        Assert.Equal([1, 1, 2], drawn.Select(part => MathF.Round(part / drawn[0], 3)));
    }

    [Fact]
    public void Light_is_a_number_from_0_to_1_without_a_window()
    {
        using var game = new Game(log: new TestLog());
        game.Drawing.Dark = new(0.2f, 0.2f, 0.2f);
        new SceneObject("torch").Add(new RoomLight { radius = 2, strength = 0.4f });
        // In the middle the torch adds its full 0.4 to the dark's 0.2. Halfway out a quarter of it
        // is left, 0.2 + 0.1, and at the radius only the dark remains.
        Assert.Equal(
            [0.6f, 0.3f, 0.2f],
            new[] { 0f, 1, 2 }.Select(far => MathF.Round(game.Drawing.LightAt(new(far, 0)), 4))
        );
        new SceneObject("sun").Add(new RoomLight { radius = 9, strength = 9 });
        // A radius of 0 must not spoil the sum, as dividing by it could. The strong sun lifts the
        // sum far above 1, so the result also shows the upper limit.
        new SceneObject("burnt out").Add(new RoomLight { radius = 0 });
        Assert.Equal(1, game.Drawing.LightAt(Vector2.Zero));
    }

    [Fact]
    public void What_can_not_be_drawn_is_told_once_and_hides_nothing_else()
    {
        var log = new TestLog();
        using var game = new Game(log: log);
        new SceneObject("camera").Add<Camera>();
        new SceneObject("broken").Add<Broken>();
        Make("body", 1, 1);
        var canvas = new SceneObject("canvas");
        canvas.Add(new Box { fill = Edges.Parse("0", null) });
        canvas.Add<Canvas>();
        canvas.Add<BrokenImage>();
        canvas.Add<Image>();
        // Three pictures in a row show that a failing part is reported once, not per picture: two
        // broken parts give two errors. Each picture still holds two sprites, the bar's and the
        // plain image's.
        for (int picture = 0; picture < 3; picture++)
        {
            SpriteList sprites = new(),
                lights = new();
            game.Screens.Layout();
            game.Drawing.Draw(sprites, lights, new(1080, 1920));
            game.Screens.Draw(sprites);
            Assert.Equal(2, sprites.Sprites.Length);
        }
        Assert.Equal(2, log.Errors.Count);
    }

    /// <summary>
    /// Fails in the world's drawing, which Game.Drawing runs; BrokenImage fails in the canvas
    /// drawing of Game.Screens, so both paths are tested.
    /// </summary>
    sealed class Broken : Drawn
    {
        public override void Draw(SpriteList into, in View view) => throw new InvalidOperationException("no picture");
    }

    sealed class BrokenImage : Shown
    {
        public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha) =>
            throw new InvalidOperationException("no picture");
    }

    /// <summary>
    /// Dividing red by 255 lets the tint's lowest byte come out as the same whole number.
    /// </summary>
    static SceneObject Make(string name, int order, int red, SceneObject? below = null)
    {
        var thing = new SceneObject(name, below);
        thing.Add(new Bar { order = order, tint = new(red / 255f, 0, 0) });
        return thing;
    }
}
