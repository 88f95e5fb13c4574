using System.Numerics;
using Engine;

/// <summary>
/// The spirits around a shaman. Each hovers at a place of its own on a flat ring; while she charges they gather in her
/// and spiral out again.
/// </summary>
public sealed class SpiritSwarm : Component
{
    public required Template spirit;

    /// <summary>Spirits take these in turn; strong ones look otherwise.</summary>
    public required Picture[] looks;
    public required Picture strongLook;

    // In cells, seconds and degrees.
    public float anchorRadius = 0.9f,
        anchorHeight = 0.35f,
        anchorVerticalSquash = 0.35f;
    public float flutterRadius = 0.18f,
        flutterSpeed = 2.5f,
        bobAmplitude = 0.05f,
        bobSpeed = 3;
    public float followSmoothTime = 0.16f,
        spawnEaseDuration = 0.22f,
        strongSize = 1.35f;
    public float chargeGatherAnchorRadius = 1.2f,
        chargeSpiralGatherDuration = 0.12f,
        chargeRingStartAngle = -90,
        chargeSpiralSpinSpeed = 280,
        chargeSpiralTurns = 1.25f;

    /// <summary>
    /// How many seconds later each follows than the one before, and how far it must move sideways to turn round.
    /// </summary>
    const float SecondsLater = 0.025f,
        LeastToTurn = 0.001f;

    readonly List<Spirit> _spirits = [];

    /// <summary>How many spirits there can be.</summary>
    int _places;

    public int Count { get; private set; }

    /// <summary>That of each spirit who is here, below 0 for the strong ones.</summary>
    public IReadOnlyList<float> Strengths =>
        [.. _spirits.Where(static one => one.IsHere).Select(static one => one.IsStrong ? -one.Strength : one.Strength)];

    public void MakeRoom(int places)
    {
        while (_spirits.Count < places)
        {
            SceneObject seen = spirit.Copy(Object, Object.Position);
            seen.IsOn = false;
            _spirits.Add(new(seen, seen.NeedInChildren<Figure>()));
        }
        _places = places;
    }

    /// <summary>Calls a spirit, unless all places are taken.</summary>
    /// <param name="strength">By karma: 1 is the usual strength.</param>
    public void Call(bool isStrong, float strength)
    {
        int place = _spirits.FindIndex(spirit => !spirit.IsHere);
        if (place < 0)
            return;
        Spirit called = _spirits[place];
        called.IsStrong = isStrong;
        called.Strength = strength;
        called.CalledAt = Clock.Time;
        called.Figure.picture = isStrong ? strongLook : looks[place % looks.Length];
        called.Object.LocalScale = new(
            SummonKarmaPerformance.GetVisualScaleMultiplier(strength) * (isStrong ? strongSize : 1)
        );
        called.Object.LocalPosition = default;
        called.Object.IsOn = true;
        Count++;
    }

    /// <summary>The places of the spirits who are here, for <see cref="Take"/>.</summary>
    public List<int> TakenPlaces() => [.. Enumerable.Range(0, _spirits.Count).Where(place => _spirits[place].IsHere)];

    /// <summary>The spirit leaves the swarm.</summary>
    public Spirit Take(int place)
    {
        Spirit taken = _spirits[place];
        taken.Object.IsOn = false;
        Count--;
        return taken;
    }

    public void Clear()
    {
        foreach (int place in TakenPlaces())
            Take(place);
    }

    /// <param name="charged">Seconds since she began to charge; null while she doesn't.</param>
    /// <param name="order">In which she is drawn: half of the ring lies behind her.</param>
    public void Move(float? charged, float chargeTime, int order)
    {
        int number = 0;
        for (int place = 0; place < _spirits.Count; place++)
        {
            if (_spirits[place] is not { IsHere: true } moved)
                continue;
            Vector2 from = moved.Object.LocalPosition,
                to = NextPlace(moved, place, number, charged, chargeTime);
            moved.Object.LocalPosition = to;
            bool isBehindHer = charged is null && to.Y > anchorHeight;
            moved.Figure.order = isBehindHer ? order - 1 : order + 1;
            if (MathF.Abs(to.X - from.X) > LeastToTurn)
                moved.Figure.mirror = to.X > from.X;
            number++;
        }
    }

    /// <param name="number">Its place among those who are here, with no gaps between them.</param>
    Vector2 NextPlace(Spirit moved, int place, int number, float? charged, float chargeTime)
    {
        float age = (float)(Clock.Time - moved.CalledAt) / spawnEaseDuration,
            partOut = age < 1 ? 1 - MathF.Pow(1 - age, 3) : 1;
        if (charged is not { } seconds)
            return Follow(moved, OnRing(place) * partOut, followSmoothTime + place * SecondsLater);
        if (seconds < chargeSpiralGatherDuration)
            return Follow(moved, default, chargeSpiralGatherDuration / 2);
        return OnSpiral(number, seconds, chargeTime) * partOut;
    }

    Vector2 Follow(Spirit moved, Vector2 goal, float seconds) =>
        Vector2.Lerp(moved.Object.LocalPosition, goal, 1 - MathF.Exp(-2 * Clock.Delta / seconds));

    Vector2 OnRing(int place)
    {
        (float sin, float cos) = MathF.SinCos(2 * MathF.PI / _places * place);
        // Each flutters along a line of its own through the noise.
        float time = (float)Clock.Time,
            seed = place * 1.73f + 10,
            flutter = 2 * flutterRadius;
        return new(
            anchorRadius * cos + flutter * (Noise.At(seed, time * flutterSpeed) - 0.5f),
            anchorHeight
                + anchorVerticalSquash * anchorRadius * sin
                + flutter * (Noise.At(time * flutterSpeed, seed) - 0.5f)
                + flutterRadius * bobAmplitude * MathF.Sin(time * bobSpeed + seed)
        );
    }

    Vector2 OnSpiral(int number, float charged, float chargeTime)
    {
        float seconds = charged - chargeSpiralGatherDuration;
        float part = Ease.Soft.At(Math.Min(seconds / Math.Max(chargeTime - chargeSpiralGatherDuration, 0.01f), 1));
        float angle =
            360f / Count * number
            + chargeRingStartAngle
            + chargeSpiralSpinSpeed * seconds
            + part * chargeSpiralTurns * 360;
        return part * chargeGatherAnchorRadius * Angles.WayOf(angle);
    }

    public sealed class Spirit(SceneObject seen, Figure figure)
    {
        public SceneObject Object => seen;
        public Figure Figure => figure;
        public bool IsHere => seen.IsOn;
        public bool IsStrong { get; set; }
        public float Strength { get; set; }
        public double CalledAt { get; set; }
    }
}
