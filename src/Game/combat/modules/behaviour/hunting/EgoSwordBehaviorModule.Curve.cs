using System.Numerics;
using Engine;

/// <summary>The way of the sword: no two are alike, and all end in the enemy.</summary>
public sealed partial class EgoSwordBehaviorModule : IChecked
{
    const float TooNear = 0.01f;

    /// <summary>How far it bends aside, in cells, times something from the least to the most.</summary>
    public float curveBulge = 3,
        bulgeScaleMin = 0.7f,
        bulgeScaleMax = 3.8f;

    /// <summary>Some ways bend once and some twice; otherwise all of them do it twice.</summary>
    public bool randomizeCurveDegree = true;

    /// <summary>Each way bends to a side of its own. Without this all bend to the left.</summary>
    public bool randomizeCurveSide = true;

    /// <summary>
    /// The sword aims first at a place that far behind the enemy, and turns to him between these parts of its way.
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
        // From 0 to 1, and another number for each flight.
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

    /// <summary>Along its way first, and from its turn on towards the enemy.</summary>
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

    /// <summary>How far it has come, and how it bends.</summary>
    sealed class Flight
    {
        /// <summary>
        /// The part of the way that is done, from 0 to 1. The places of the two bends count in the same way.
        /// </summary>
        public float Part,
            First,
            Second;

        /// <summary>1 for the left, -1 for the right.</summary>
        public float Side;

        /// <summary>In cells, and the second one as a part of it; below 0 it lies on the other side.</summary>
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

        /// <param name="part">Of the way, from 0 to 1.</param>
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

        /// <summary>From the place behind the enemy to himself, softly.</summary>
        float Turned(float part) =>
            Ease.Soft.At(Math.Clamp((part - _sword.redirectStart) / (_sword.redirectEnd - _sword.redirectStart), 0, 1));
    }
}
