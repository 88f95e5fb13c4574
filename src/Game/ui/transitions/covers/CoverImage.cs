using System.Numerics;
using Engine;

/// <summary>
/// A cover over the whole screen; each derived class draws another shape. Since the player may have to look at it for a
/// while, it isn't only dark: sparks rise, and his hero runs along a wall with torches.
/// </summary>
public abstract class CoverImage : Shown, ICatching
{
    const int Sparks = 26,
        LightEvery = 4;

    public required CoverRun run;
    public Color glow = Color.Parse("#ff6a2a"),
        spark = Color.Parse("#ffb04a"),
        shade = Color.Parse("#150c22");

    /// <summary>
    /// How far the shape is drawn over the screen: from the effect's hidden value to its shown value.
    /// </summary>
    public float Offset { get; set; }

    /// <summary>Whether the cover is opening. Then it leaves on the side opposite to where it came from.</summary>
    public bool Flip { get; set; }

    public bool CatchesPresses => true;

    /// <summary>Whether the cover is only dark, without sparks and runner, since somebody sleeps there.</summary>
    public bool IsEmpty { get; set; }

    /// <summary>False for a white cover, on which light can't be added: it is drawn as colour there.</summary>
    public bool IsNight => tint.G < 0.5f;

    /// <summary>In seconds. Starts anew each hour: a larger number would be too coarse for smooth fire.</summary>
    public float Time => (float)(Clock.RealTime % 3600);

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
        run.Draw(into, this, area, place, opacity);
    }

    /// <summary>The colour of the ground below the running hero.</summary>
    public Color ShadeOf(float opacity) => shade.WithAlpha(0.6f * opacity);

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
}
