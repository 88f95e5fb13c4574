/*
 * Keeps a fixed pool of figures and lends them to strikes. Begin copies the hero's picture, pose
 * and place as they are at that moment, so he has to be posed before. Step then ages the running
 * echoes, and Show turns age into opacity and size. An age of Seconds or more marks an echo as
 * free.
 */
using System.Numerics;
using Engine;

/// <summary>
/// After-images of the hero's good strikes, which grow and fade. There are eight of them; each strike uses the oldest.
/// </summary>
sealed class SongEchoes
{
    const int Most = 8,
        BehindHero = 9500;
    const float Seconds = 0.32f;

    static readonly (Color Color, float Growth) _perfect = (new(1, 0.78f, 0.12f, 0.8f), 0.85f),
        _good = (new(0.2f, 0.85f, 1, 0.55f), 0.55f);

    readonly Echo[] _all = new Echo[Most];

    public SongEchoes(SceneObject parent)
    {
        for (int i = 0; i < Most; i++)
            _all[i] = new()
            {
                Age = Seconds,
                Figure = new SceneObject("MoonCollect_HitEcho", parent).Add(
                    new Figure
                    {
                        clip = "",
                        speed = 0,
                        order = BehindHero,
                        flash = 1,
                    }
                ),
            };
    }

    public void Begin(Figure hero, bool isPerfect)
    {
        // Finished echoes have reached Seconds and so win over running ones; a running echo is cut
        // short only when all eight are in use.
        int oldest = 0;
        for (int i = 1; i < Most; i++)
            if (_all[i].Age > _all[oldest].Age)
                oldest = i;
        // Taken by reference, since Echo is a struct: a new age set on a copy would be lost, and
        // the echo would not run.
        ref Echo echo = ref _all[oldest];
        (Color color, float growth) = isPerfect ? _perfect : _good;
        echo.Age = 0;
        echo.Growth = growth;
        Figure figure = echo.Figure;
        figure.picture = hero.picture;
        figure.mirror = hero.mirror;
        figure.HeldPose = hero.HeldPose;
        figure.flashColor = color.WithAlpha(1);
        echo.Alpha = color.A;
        figure.Object.Position = hero.Object.Position;
        Show(echo);
    }

    public void Step(float seconds)
    {
        for (int i = 0; i < Most; i++)
        {
            if (_all[i].Age >= Seconds)
                continue;
            _all[i].Age += seconds;
            Show(_all[i]);
        }
    }

    public void Clear()
    {
        for (int i = 0; i < Most; i++)
        {
            _all[i].Age = Seconds;
            Show(_all[i]);
        }
    }

    static void Show(in Echo echo)
    {
        // At an age of 0.16 s this is 0.5, and a perfect echo has opacity 0.25 * 0.8 = 0.2 and
        // scale 1 + 0.875 * 0.85 = 1.74.
        float left = 1 - Math.Min(1, echo.Age / Seconds);
        if (left <= 0)
            echo.Figure.picture = null;
        echo.Figure.tint = Color.White.WithAlpha(left * left * echo.Alpha);
        echo.Figure.Object.LocalScale = new Vector2(1 + (1 - left * left * left) * echo.Growth);
    }

    struct Echo
    {
        public Figure Figure;
        public float Age,
            Growth,
            Alpha;
    }
}
