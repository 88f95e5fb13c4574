using System.Numerics;
using Engine;

/// <summary>
/// Moves the creatures that live in the rooms around the played one: some sit and breathe, others dart from one corner
/// to the other. One component moves them all, since there are many.
/// </summary>
public sealed class Dwellers : Component
{
    const float BreathSeconds = 2.6f,
        Breath = 0.035f,
        GlanceSeconds = 7,
        RunSeconds = 3.5f,
        CellsPerSecond = 5,
        GlancePart = 0.35f;

    readonly List<(Sprite Body, float Pace)> _sitting = [];
    readonly List<Runner> _running = [];

    public void Sit(Sprite body) => _sitting.Add((body, Pace(body)));

    /// <param name="least">The left end of its way; <paramref name="most"/> is the right end.</param>
    public void Scurry(Sprite body, float least, float most) => _running.Add(new(body, least, most, Pace(body)));

    protected override void Update()
    {
        double now = Clock.Time;
        foreach ((Sprite body, float pace) in _sitting)
        {
            double at = now * pace;
            body.Object.LocalScale = new(1, 1 + Breath * (float)Math.Sin(at * Math.Tau / BreathSeconds));
            // Now and then it looks the other way.
            body.mirror = at % GlanceSeconds < GlanceSeconds * GlancePart;
        }
        foreach (Runner one in _running)
        {
            // One turn leads there and back, with a rest in each corner.
            float turn = (float)(now * one.Pace % (2 * RunSeconds)),
                length = (one.Most - one.Least) / CellsPerSecond;
            bool isBack = turn >= RunSeconds;
            // Between two pieces of furniture there is nowhere to run.
            float part = length <= 0 ? 0 : Math.Clamp((turn - (isBack ? RunSeconds : 0)) / length, 0, 1);
            one.Body.mirror = !isBack;
            one.Body.Object.LocalPosition = one.Body.Object.LocalPosition with
            {
                X = float.Lerp(one.Least, one.Most, isBack ? 1 - part : part),
            };
        }
    }

    /// <summary>Each dweller has a pace of its own, or all would move as one.</summary>
    static float Pace(Sprite body)
    {
        Vector2 place = body.Object.LocalPosition;
        return 0.8f + 0.4f * MathF.Abs(MathF.Sin(place.X * 12.9f + place.Y * 78.2f));
    }

    readonly record struct Runner(Sprite Body, float Least, float Most, float Pace);
}
