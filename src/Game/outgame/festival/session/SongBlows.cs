/*
 * Draws two kinds of effect that keep time differently. A lane's flash is only a stored moment and
 * colour, from which Show works out brightness and size for the song time it is given. Slashes and
 * the healing glow hold their own progress, which Step moves on by the seconds that have passed.
 * The constructor makes the objects once, and later calls reuse them.
 */
using System.Numerics;
using Engine;

/// <summary>
/// The effects of strikes: the cell that was struck flashes, a slash is seen where a foe fell, and a glow around the
/// hero when a heart has healed him.
/// </summary>
sealed class SongBlows
{
    const int Crescents = 6,
        FrameOrder = 9501,
        StruckOrder = -29;
    const double FrameSeconds = 0.24,
        Never = -100;
    const float FrameGrowth = 0.35f;

    /// <summary>
    /// Indexed by the lane's number, as are the moments and colours below, so the values of
    /// MoonCollectDirection have to stay within 0 to 3.
    /// </summary>
    readonly Sprite[] _frames = new Sprite[4],
        _keys = new Sprite[4];
    readonly double[] _flashedAt = [Never, Never, Never, Never];
    readonly Color[] _colors = new Color[4];
    readonly Crescent[] _crescents;
    readonly SongEffect[] _heal;
    int _next;

    public SongBlows(MoonCollectSettings settings, SongLanes lanes, int cells, SceneObject parent)
    {
        foreach (MoonCollectDirection lane in Enum.GetValues<MoonCollectDirection>())
        {
            SceneObject at = new("HitFrame_" + lane, parent) { LocalPosition = lanes.At(lane, 1, cells) };
            _frames[(int)lane] = at.Add(
                new Sprite
                {
                    picture = settings.hitFrame,
                    order = FrameOrder,
                    lit = 0,
                    tint = default,
                }
            );
            // A child of the frame, so it takes on the frame's place but also its scale, which
            // Show has to divide out again.
            _keys[(int)lane] = new SceneObject("Key", at).Add(
                new Sprite
                {
                    picture = settings.struckKeys[(int)lane],
                    order = StruckOrder,
                    lit = 0,
                    tint = default,
                }
            );
        }
        _crescents = settings.killSlashPrefab is { } slash
            ? [.. Enumerable.Range(0, Crescents).Select(_ => new Crescent(slash.Copy(parent)))]
            : [];
        SceneObject? heal = settings.healAnimation?.Copy(parent, lanes.Centre);
        _heal = heal is null ? [] : Crescent.EffectsOf(heal);
    }

    /// <summary>
    /// Only notes the strike, which is drawn by the next Show. A second flash in the same lane
    /// replaces the first.
    /// </summary>
    public void Flash(MoonCollectDirection lane, double time, Color color)
    {
        _flashedAt[(int)lane] = time;
        _colors[(int)lane] = color;
    }

    public void Kill(Vector2 place, MoonCollectDirection lane, bool isPerfect)
    {
        // Without a slash prefab the array is empty, and the remainder below would divide by zero.
        if (_crescents.Length == 0)
            return;
        // Slashes are taken in turn, so the seventh kill uses the first one again.
        Crescent next = _crescents[_next++ % _crescents.Length];
        next.Object.LocalPosition = place;
        foreach (SongEffect effect in next.Effects)
            effect.Begin(lane, isPerfect);
    }

    public void Heal()
    {
        foreach (SongEffect effect in _heal)
            effect.Begin(MoonCollectDirection.Right, isPerfect: true);
    }

    public void Step(float seconds)
    {
        foreach (Crescent crescent in _crescents)
        foreach (SongEffect effect in crescent.Effects)
            effect.Step(seconds);
        foreach (SongEffect effect in _heal)
            effect.Step(seconds);
    }

    /// <param name="time">The second of the song.</param>
    public void Show(double time)
    {
        for (int lane = 0; lane < _frames.Length; lane++)
        {
            // Falls from 1 to 0 over FrameSeconds. 0.12 s after a strike it is 0.5, and the frame
            // has 1 + 0.35 * 0.875 = 1.31 times its size. A time before the strike is clamped and
            // counts as its start.
            float left = 1 - (float)Math.Clamp((time - _flashedAt[lane]) / FrameSeconds, 0, 1),
                alpha = Ease.Soft.At(left);
            _frames[lane].tint = _colors[lane].WithAlpha(_colors[lane].A * alpha);
            _keys[lane].tint = Color.White.WithAlpha(alpha);
            _frames[lane].Object.LocalScale = new Vector2(1 + FrameGrowth * (1 - left * left * left));
            // The key lies in its cell and doesn't grow.
            _keys[lane].Object.LocalScale = Vector2.One / _frames[lane].Object.LocalScale;
        }
    }

    public void Clear()
    {
        // Never lies 100 s before the 0 that Show is given, so left becomes 0 in each lane and no
        // flash lingers until the next Show.
        Array.Fill(_flashedAt, Never);
        Show(0);
        foreach (Crescent crescent in _crescents)
        foreach (SongEffect effect in crescent.Effects)
            effect.End();
        foreach (SongEffect effect in _heal)
            effect.End();
    }

    sealed class Crescent(SceneObject made)
    {
        public SceneObject Object => made;
        public readonly SongEffect[] Effects = EffectsOf(made);

        public static SongEffect[] EffectsOf(SceneObject made)
        {
            var found = new List<SongEffect>();
            made.GetAllInChildren(found);
            return [.. found];
        }
    }
}
