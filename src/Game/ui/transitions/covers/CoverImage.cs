using System.Numerics;
using Engine;

/// <summary>
/// A cover over the whole screen; each derived class draws another shape. Since the player may have to look at it for a
/// while, it isn't only dark: sparks rise, and his hero runs along a wall with torches.
/// </summary>
public abstract class CoverImage : Shown, ICatching
{
    const int Sparks = 26,
        LightEvery = 4,
        TorchEvery = 3;
    const float RunnerHeight = 300,
        StoneSize = 1.9f,
        WallWidth = 128 * StoneSize,
        WallHeight = 192 * StoneSize,
        UnitsPerSecond = 430;
    const string LastHero = "cover.hero";

    /// <summary>Who runs as long as the player's hero isn't known, and what he passes.</summary>
    public required Picture runner,
        torch,
        wall;
    public string runnerClip = "walk";
    public Color glow = Color.Parse("#ff6a2a"),
        spark = Color.Parse("#ffb04a"),
        shade = Color.Parse("#150c22"),
        stone = Color.Parse("#74453f"),
        eyes = Color.Parse("#ffc63d");

    bool _knowsRunner;

    /// <summary>
    /// How far the shape is drawn over the screen: from the effect's hidden value to its shown value.
    /// </summary>
    public float Offset { get; set; }

    /// <summary>Whether the cover is opening. Then it leaves on the side opposite to where it came from.</summary>
    public bool Flip { get; set; }

    /// <summary>Whether presses are kept from what lies behind.</summary>
    public bool Catches { get; set; } = true;

    public bool CatchesPresses => IsActive && Catches;

    /// <summary>Whether the cover is only dark, without sparks and runner, since somebody sleeps there.</summary>
    public bool IsEmpty { get; set; }

    /// <summary>False for a white cover, on which light can't be added: it is drawn as colour there.</summary>
    protected bool IsNight => tint.G < 0.5f;

    /// <summary>In seconds. Starts anew each hour: a larger number would be too coarse for smooth fire.</summary>
    protected float Time => (float)(Clock.RealTime % 3600);

    /// <summary>Lets the hero run who was played last on this device, since the player's save isn't read yet.</summary>
    protected override void Enabled()
    {
        _knowsRunner = false;
        if (
            Game.Of<KeyValueStore>().GetText(LastHero) is { Length: > 0 } name
            && Game.Of<Content>().Find<Picture>(name) is { Figure: not null } last
        )
            runner = last;
    }

    /// <summary>
    /// Finds the hero who is played, as soon as the save is read. From then on he runs even after he has left the scene
    /// behind the cover.
    /// </summary>
    protected override void LateUpdate()
    {
        if (_knowsRunner || FindHero() is not { } hero)
            return;
        (runner, _knowsRunner) = (hero, true);
        if (FindChosen() is { } chosen)
            Game.Of<KeyValueStore>().SetText(LastHero, chosen.Name);
    }

    /// <summary>Draws all that moves on the cover: light, sparks and the running hero.</summary>
    /// <param name="opacity">
    /// Is above 0 only while the cover is nearly closed, or all this would float over the room.
    /// </param>
    protected void DrawLife(SpriteList into, in Area area, in Matrix3x2 place, float opacity)
    {
        if (opacity <= 0 || IsEmpty)
            return;
        float time = Time;
        Vector2 middle = area.Middle,
            hearth = middle - new Vector2(0, 40);
        float flicker = 0.9f + 0.2f * (Noise.At(time * 2.5f, 7) - 0.5f);
        bool isNight = IsNight;
        into.Light(
            place,
            new(middle.X, area.Least.Y),
            new Vector2(2000, 900) * flicker,
            glow.WithAlpha(0.26f * opacity),
            isNight
        );
        into.Light(place, hearth, new Vector2(860, 700) * flicker, glow.WithAlpha(0.34f * opacity), isNight);
        into.Light(place, hearth, new Vector2(460, 400) * flicker, spark.WithAlpha(0.4f * opacity), isNight);
        for (int i = 0; i < Sparks; i++)
        {
            // Computed from its number, so that each spark has a path and a pace of its own.
            float own = i * 0.618f % 1,
                pace = 0.09f + 0.1f * (i * 0.37f % 1),
                way = (time * pace + own) % 1;
            float x = area.Least.X + area.Size.X * ((i * 0.754f + 0.06f * Noise.At(time * 0.5f, i + 0.5f)) % 1);
            float size = (10 + 16 * (i * 0.29f % 1)) * (1 - 0.5f * way);
            float bright = MathF.Sin(way * MathF.PI) * opacity;
            Vector2 at = new(x, area.Least.Y + area.Size.Y * (way * 0.95f));
            into.Light(place, at, new(size * 3), glow.WithAlpha(0.45f * bright), isNight);
            into.Light(place, at, new(size), spark.WithAlpha(bright), isNight);
        }
        if (isNight)
            DrawWay(into, area, place, opacity);
        DrawRunner(into, new(middle.X, GroundOf(area)), place, opacity);
    }

    protected static float GroundOf(in Area area) => area.Middle.Y - 130;

    protected Color ShadeOf(float opacity) => shade.WithAlpha(0.6f * opacity);

    /// <summary>Lets the edge of the shape glow like burning paper, with light on both sides.</summary>
    protected void Burn(SpriteList into, in Matrix3x2 place, ReadOnlySpan<Vector2> edge, float opacity)
    {
        float time = Time;
        // On a small ring the lights overlap, so each is weaker.
        float bright = opacity * Math.Min(1, Vector2.Distance(edge[0], edge[LightEvery]) / 80);
        for (int i = 0; i < edge.Length; i += LightEvery)
            into.Light(
                place,
                edge[i],
                new(260 + 240 * Noise.At(i * 0.21f, time * 2)),
                glow.WithAlpha(0.3f * bright),
                additive: true
            );
        // Layer by layer, or the dark of each piece would cut into the light of the one before it.
        for (int i = 1; i < edge.Length; i++)
            into.Line(place, edge[i - 1], edge[i], 26, shade.WithAlpha(opacity));
        for (int i = 1; i < edge.Length; i++)
            into.Line(place, edge[i - 1], edge[i], 5 + 16 * Heat(i), glow.WithAlpha(opacity));
        for (int i = 1; i < edge.Length; i++)
            into.Line(place, edge[i - 1], edge[i], 1 + 9 * Heat(i), spark.WithAlpha(opacity));
        for (int i = 0; i < Sparks; i++)
        {
            float age = time * (0.7f + 0.5f * (i * 0.37f % 1)) + i * 0.618f,
                way = age % 1;
            Vector2 from = edge[(int)((i * 0.754f + MathF.Floor(age) * 0.414f) % 1 * edge.Length)];
            Vector2 at = from + new Vector2(150 * (Noise.At(age * 1.3f, i + 0.5f) - 0.5f), 190 * way);
            into.Light(
                place,
                at,
                new(14 + 20 * (1 - way)),
                spark.WithAlpha(bright * MathF.Sin(way * MathF.PI)),
                additive: true
            );
        }

        float Heat(int piece) => Noise.At(piece * 0.19f, time * 3);
    }

    /// <summary>Draws the wall with its torches, and ahead of the hero the eyes of enemies in the dark.</summary>
    void DrawWay(SpriteList into, in Area area, in Matrix3x2 place, float opacity)
    {
        float ground = GroundOf(area),
            run = Time * UnitsPerSecond;
        // Counted from the start of the run, so that each piece of the wall keeps its torch.
        int first = (int)MathF.Floor((area.Least.X + run) / WallWidth) - 1,
            last = (int)MathF.Ceiling((area.Most.X + run) / WallWidth) + 1;
        Color dim = new(0.5f, 0.4f, 0.52f, opacity);
        for (int i = first; i <= last; i++)
            wall.Draw(
                into,
                new Look
                {
                    Place =
                        new Matrix3x2(StoneSize, 0, 0, -StoneSize, i * WallWidth - run, ground + WallHeight) * place,
                    Tint = dim,
                }
            );
        into.Fill(place, area.Least, new(area.Most.X, ground), ShadeOf(opacity));
        into.Fill(place, new(area.Least.X, ground - 10), new(area.Most.X, ground + 4), stone.WithAlpha(opacity));
        for (int i = first; i <= last; i++)
            if (i % TorchEvery == 0)
                DrawTorch(into, place, new((i + 0.5f) * WallWidth - run, ground), opacity);
        DrawEyes(into, place, new(area.Middle.X + 300, ground + 60), opacity);
    }

    void DrawTorch(SpriteList into, in Matrix3x2 place, Vector2 foot, float opacity)
    {
        into.Light(place, foot + new Vector2(0, 270), new(820, 760), spark.WithAlpha(0.5f * opacity), additive: true);
        into.Light(place, foot, new(700, 90), spark.WithAlpha(0.6f * opacity), additive: true);
        torch.Draw(
            into,
            new Look
            {
                Place = new Matrix3x2(StoneSize, 0, 0, -StoneSize, foot.X, foot.Y + 110) * place,
                Tint = Color.White.WithAlpha(opacity),
            }
        );
    }

    void DrawEyes(SpriteList into, in Matrix3x2 place, Vector2 first, float opacity)
    {
        for (int i = 0; i < 3; i++)
        {
            // Each pair blinks at a time of its own.
            if ((Time * 0.45f + i * 0.37f) % 1 > 0.94f)
                continue;
            Vector2 at = first + new Vector2(80 * i, 62 * (i * 2 % 3));
            foreach (float side in (ReadOnlySpan<float>)[-13, 13])
            {
                into.Light(
                    place,
                    at + new Vector2(side, 0),
                    new(60, 60),
                    glow.WithAlpha(0.5f * opacity),
                    additive: true
                );
                into.Light(place, at + new Vector2(side, 0), new(26, 34), eyes.WithAlpha(opacity), additive: true);
            }
        }
    }

    void DrawRunner(SpriteList into, Vector2 feet, in Matrix3x2 place, float opacity)
    {
        if (runner.Figure is not { } figure)
            return;
        float scale = RunnerHeight / runner.Height;
        into.Light(place, feet, new(460, 46), shade.WithAlpha(0.9f * opacity), additive: false);
        FigurePose pose = default;
        if (figure.Build?.Clips.TryGetValue(runnerClip, out Clip? clip) == true)
            pose = new FigurePose { Clip = clip, Time = Time * 1.35f % clip.Length };
        // He fades in from the colour of the cover instead of becoming opaque, since the parts of a transparent figure
        // show through each other.
        figure.Draw(
            into,
            pose,
            new Look
            {
                Place = new Matrix3x2(-scale, 0, 0, -scale, feet.X, feet.Y) * place,
                Flash = 1 - opacity,
                FlashColor = tint.WithAlpha(1),
            }
        );
    }

    static Picture? FindHero() =>
        GameManager.Instance.ActivePlayer?.Renderer is Figure { picture: { } seen } ? seen : FindChosen();

    static Picture? FindChosen()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.IsInitialized)
            return null;
        PlayerType chosen = save.GetSavedPlayerType();
        return DataManager.Instance.PlayerDB.GetPlayerByType(chosen)?.GetFigure(save.GetLocalSelectedSkinIndex(chosen));
    }
}
