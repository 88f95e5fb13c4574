/*
 * Simulates and draws the short-lived particles of one effect. Step begins new particles, then
 * ages, moves and removes them; Draw turns those that are left into sprites and changes nothing.
 * The first _count entries of _all are alive, and Begin overwrites what lies behind them. Places
 * are in the effect's own units, so Draw needs the matrix that leads to the drawing list.
 */
using System.Numerics;

namespace Engine;

/// <summary>The particles of one effect that are alive now. Their memory is used again and again.</summary>
public sealed class ParticleCloud(ParticleEffect effect, IChance chance)
{
    struct Particle
    {
        public Vector2 Place,
            Speed;
        public float Age,
            Life,
            Size,
            Turn,
            Spin;
        public Picture? Picture;
    }

    Particle[] _all = new Particle[16];
    int _count;
    float _time;

    // How many new particles are due. A part of one waits for the next steps.
    float _owed;
    bool _isStopped;

    /// <summary>Shown instead of the pictures that the effect names.</summary>
    public Picture[]? Pictures { get; set; }

    /// <summary>No new ones come and the last is gone.</summary>
    public bool IsOver => _count == 0 && _time > 0 && (effect.perSecond <= 0 || !MakesNew);

    /// <summary>
    /// Step asks this before it advances _time, so the step that crosses effect.seconds still
    /// counts in full.
    /// </summary>
    bool MakesNew => !_isStopped && (effect.seconds <= 0 || _time < effect.seconds);

    public void Restart()
    {
        _count = 0;
        _time = 0;
        _owed = 0;
        _isStopped = false;
    }

    public void Stop() => _isStopped = true;

    /// <param name="angle">Turns the directions of new particles, and the area in which they begin.</param>
    public void Step(float seconds, Vector2 middle, float angle = 0)
    {
        // A step of no length would leave _time at 0, and the next one would begin the burst a
        // second time.
        if (seconds <= 0)
            return;
        if (_time == 0 && !_isStopped)
            for (int i = 0; i < effect.burst; i++)
                Begin(middle, angle);
        // At 30 a second and steps of 0.02 seconds, each adds 0.6: the first begins none, the
        // second reaches 1.2, begins one and keeps 0.2.
        if (MakesNew)
            _owed += effect.perSecond * seconds;
        _time += seconds;
        for (; _owed >= 1; _owed--)
            Begin(middle, angle);
        // The power makes drag independent of the step length: at 0.5, two steps of half a second
        // keep 0.71 each, together 0.5 as in one whole second.
        float kept = MathF.Pow(1 - effect.drag, seconds);
        // Runs backwards because the last particle fills a gap: it has had its step already, so
        // none is skipped or moved twice.
        for (int i = _count - 1; i >= 0; i--)
        {
            ref Particle one = ref _all[i];
            one.Age += seconds;
            if (one.Age >= one.Life)
            {
                one = _all[--_count];
                continue;
            }
            one.Speed = one.Speed * kept + effect.gravity * seconds;
            one.Place += one.Speed * seconds;
            one.Turn += one.Spin * seconds;
        }
    }

    /// <param name="place">From the units of the effect to the drawing list.</param>
    /// <param name="unitsPerPicture">The length of one picture unit in units of the effect.</param>
    public void Draw(SpriteList into, in Matrix3x2 place, float unitsPerPicture, Color tint)
    {
        for (int i = 0; i < _count; i++)
        {
            ref readonly Particle one = ref _all[i];
            float part = one.Age / one.Life,
                size = one.Size * float.Lerp(1, effect.sizeAtEnd, part);
            Color color = Color.Mix(effect.color, effect.colorAtEnd, part) * tint;
            (float sin, float cos) = MathF.SinCos(one.Turn * MathF.PI / 180);
            if (one.Picture is { } picture)
            {
                float scale = size * unitsPerPicture;
                // Mirrors the picture's y: at turn 0 the rows are (scale, 0) and (0, -scale), so
                // one whose y runs down stands upright where the effect's y runs up.
                Matrix3x2 own = new(cos * scale, sin * scale, sin * scale, -cos * scale, one.Place.X, one.Place.Y);
                picture.Draw(
                    into,
                    new Look
                    {
                        Place = own * place,
                        Tint = color,
                        Lit = effect.lit,
                        Additive = effect.additive,
                    }
                );
                continue;
            }
            // A dot takes its size from the x direction alone, and its down is right turned by a
            // quarter, so it stays round even where place stretches unevenly.
            Vector2 middle = Vector2.Transform(one.Place, place),
                right = Vector2.TransformNormal(new(size / 2, 0), place);
            into.Add(
                new SpriteRecord
                {
                    X = middle.X,
                    Y = middle.Y,
                    RightX = right.X,
                    RightY = right.Y,
                    DownX = -right.Y,
                    DownY = right.X,
                    Right = 1,
                    Bottom = 1,
                    Kind = SpriteKind.Light,
                    Tint = color.Packed,
                    Additive = effect.additive ? byte.MaxValue : (byte)0,
                }
            );
        }
    }

    void Begin(Vector2 middle, float angle)
    {
        Picture[] pictures = Pictures ?? effect.pictures;
        if (_count == _all.Length)
            Array.Resize(ref _all, _count * 2);
        (float sin, float cos) = MathF.SinCos((effect.angle.Pick(chance) + angle) * MathF.PI / 180);
        // With a seeded chance the order of these picks decides the look, so moving a line changes
        // such effects.
        _all[_count++] = new Particle
        {
            Place =
                middle
                + Vector2.Transform(
                    effect.room * new Vector2(chance.Part() - 0.5f, chance.Part() - 0.5f),
                    Matrix3x2.CreateRotation(angle * MathF.PI / 180)
                ),
            Speed = new Vector2(cos, sin) * effect.speed.Pick(chance),
            Life = effect.life.Pick(chance),
            Size = effect.size.Pick(chance),
            Turn = effect.turn.Pick(chance),
            Spin = effect.spin.Pick(chance),
            Picture = pictures.Length > 0 ? pictures[chance.Next(0, pictures.Length)] : null,
        };
    }
}
