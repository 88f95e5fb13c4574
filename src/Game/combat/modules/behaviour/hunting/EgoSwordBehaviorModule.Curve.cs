using System.Numerics;
using Engine;

/// <summary>The curve on which the sword flies. No two are alike, and all end at the enemy.</summary>
public sealed partial class EgoSwordBehaviorModule : IChecked
{
    const float TooNear = 0.01f;

    /// <summary>How far the curve bends sideways, in cells, times a random factor between the other two.</summary>
    public float curveBulge = 3,
        bulgeScaleMin = 0.7f,
        bulgeScaleMax = 3.8f;

    /// <summary>Half of the curves bend once, the others twice; without this all of them bend twice.</summary>
    public bool randomizeCurveDegree = true;

    /// <summary>Each curve bends to a random side; without this all of them bend to the left.</summary>
    public bool randomizeCurveSide = true;

    /// <summary>
    /// The sword first aims at a point this far behind the enemy. Between these two parts of its way it turns from
    /// there to the enemy himself.
    /// </summary>
    public float behindOffset = 1,
        redirectStart = 0.4f,
        redirectEnd = 0.85f;

    public void Check(ContentCheck check)
    {
        check.That(curveBulge >= 0, curveBulge);
        check.That(bulgeScaleMin > 0, bulgeScaleMin);
        check.That(bulgeScaleMax >= bulgeScaleMin, bulgeScaleMax);
        check.That(behindOffset > 0, behindOffset);
        check.That(redirectEnd > redirectStart, redirectEnd);
    }

    void Bend(Flight flight)
    {
        IChance chance = Game.Of<IChance>();
        float side = randomizeCurveSide && chance.NextDouble() < 0.5 ? -1 : 1,
            bulge = chance.Between(bulgeScaleMin, bulgeScaleMax);
        int bends = randomizeCurveDegree && chance.NextDouble() < 0.5 ? 1 : 2,
            otherSide = chance.Next(0, 2);
        // A hash of the numbers above, from 0 to 1, that varies the second bend.
        float other =
            MathF.Abs(
                MathF.Sin(side * 12.9898f + bulge * 78.233f + (bends + 1) * 45.164f + otherSide * 23.17f) * 43758.547f
            ) % 1;
        flight.Part = 0;
        flight.BendsTwice = bends == 2;
        flight.Side = side;
        flight.Bulge = bulge * curveBulge;
        flight.SecondBulge = otherSide == 1 ? -float.Lerp(0.55f, 1.1f, other) : float.Lerp(0.7f, 1.25f, other);
        flight.First = chance.Between(0.18f, 0.4f);
        flight.Second = chance.Between(0.58f, 0.84f);
    }

    void Fly(ModuleExecutor module, Flight flight)
    {
        const float Quickest = 1.35f,
            Slower = 0.35f;
        var curve = new Curve(this, module, flight);
        float hurry = Quickest - Slower * MathF.Max(1 - flight.Part, 0.05f),
            way = MathF.Max(module.speed, 0.01f) * module.Clock.Delta * hurry;
        flight.Part = Math.Min(flight.Part + way / curve.Length(), 1);
        module.Position = curve.At(flight.Part, out _);
        Turn(module, flight);
    }

    /// <summary>Points along the curve at first, and later towards the enemy.</summary>
    void Turn(ModuleExecutor module, Flight flight)
    {
        Vector3 way;
        if (flight.Part >= redirectStart)
            way = module.targetPosition - module.Position;
        else
            new Curve(this, module, flight).At(flight.Part, out way);
        if (way.Length() > TooNear)
            module.direction = Vector3.Normalize(way);
        Face(module, module.direction, -visualZRotationOffset);
    }

    /// <summary>How far the sword has flown, and how its curve bends.</summary>
    sealed class Flight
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

    readonly struct Curve
    {
        readonly EgoSwordBehaviorModule _sword;
        readonly Vector3 _start,
            _first,
            _second,
            _behind,
            _enemy;
        readonly bool _isCubic;

        public Curve(EgoSwordBehaviorModule sword, ModuleExecutor module, Flight flight)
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
}
