using System.Numerics;
using Engine;

/// <summary>
/// The curve on which an ego sword flies. No two are alike, and all end at the enemy. He may move, so each step has a
/// curve of its own.
/// </summary>
readonly struct EgoSwordCurve
{
    const float TooNear = 0.01f;

    readonly EgoSwordBehaviorModule _sword;
    readonly Vector3 _start,
        _first,
        _second,
        _behind,
        _enemy;
    readonly bool _isCubic;

    public EgoSwordCurve(EgoSwordBehaviorModule sword, ModuleExecutor module, EgoSwordFlight flight)
    {
        _sword = sword;
        _start = module.startPosition;
        _enemy = module.targetPosition;
        _isCubic = flight.BendsTwice;
        Vector3 toEnemy = _enemy - _start;
        _behind =
            _enemy + (toEnemy.Length() > TooNear ? Vector3.Normalize(toEnemy) : Vector3.UnitX) * sword.behindOffset;
        float length = Vector3.Distance(_behind, _start),
            high = MathF.Min(0.55f * length, flight.Bulge);
        Vector3 ahead = (_behind - _start) / length,
            aside = new Vector3(-ahead.Y, ahead.X, 0) * flight.Side;
        _first = _start + ahead * (length * flight.First) + aside * high;
        _second = _start + ahead * (length * flight.Second) + aside * (high * flight.SecondBulge);
    }

    /// <param name="part">The part of the way, from 0 to 1.</param>
    public Vector3 At(float part, out Vector3 way)
    {
        float rest = 1 - part;
        Vector3 aim = Vector3.Lerp(_behind, _enemy, Turned(part));
        if (_isCubic)
        {
            way =
                3 * rest * rest * (_first - _start)
                + 6 * rest * part * (_second - _first)
                + 3 * part * part * (aim - _second);
            return rest * rest * rest * _start
                + 3 * rest * rest * part * _first
                + 3 * rest * part * part * _second
                + part * part * part * aim;
        }
        way = 2 * rest * (_first - _start) + 2 * part * (aim - _first);
        return rest * rest * _start + 2 * rest * part * _first + part * part * aim;
    }

    public float Length()
    {
        const int Chords = 10;
        float length = 0;
        Vector3 from = _start;
        for (int i = 1; i <= Chords; i++)
        {
            Vector3 to = At((float)i / Chords, out _);
            length += Vector3.Distance(from, to);
            from = to;
        }
        return length;
    }

    /// <summary>How far its aim has turned from the point behind the enemy to himself, from 0 to 1.</summary>
    float Turned(float part) =>
        Ease.Soft.At(Math.Clamp((part - _sword.redirectStart) / (_sword.redirectEnd - _sword.redirectStart), 0, 1));
}

/// <summary>How far the sword has flown, and how its curve bends.</summary>
sealed class EgoSwordFlight
{
    /// <summary>How much of the way is done, from 0 to 1, and where on it the two bends lie.</summary>
    public float Part,
        First,
        Second;

    /// <summary>1 for the left, -1 for the right.</summary>
    public float Side;

    /// <summary>
    /// How far the first bend leads aside, in cells, and the second as a multiple of that. Below 0 it lies on the
    /// other side.
    /// </summary>
    public float Bulge,
        SecondBulge;
    public bool BendsTwice;
}
