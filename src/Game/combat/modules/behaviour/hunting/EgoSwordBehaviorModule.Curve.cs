using System.Numerics;
using Engine;

/// <summary>The way of the sword: no two are alike, and all end in the enemy.</summary>
public sealed partial class EgoSwordBehaviorModule
{
    const float TooNear = 0.01f;

    /// <summary>How far it bends aside, in cells, times something from the least to the most.</summary>
    public float curveBulge = 3,
        bulgeScaleMin = 0.7f,
        bulgeScaleMax = 3.8f;

    /// <summary>Some ways bend once and some twice; otherwise all of them do it twice.</summary>
    public bool randomizeCurveDegree = true;

    /// <summary>Otherwise always to the left.</summary>
    public bool randomizeCurveSide = true;

    /// <summary>
    /// It aims first at a place so far behind the enemy, and between these parts of its way turns to him.
    /// </summary>
    public float behindOffset = 1,
        redirectStart = 0.4f,
        redirectEnd = 0.85f;

    /// <summary>
    /// Chooses a way. All of it is kept in fields that the executor has for chains and returning weapons.
    /// </summary>
    void Bend(ModuleExecutor module)
    {
        IChance chance = Game.Of<IChance>();
        float side = randomizeCurveSide && chance.NextDouble() < 0.5 ? -1 : 1;
        float bulge = chance.Between(MathF.Min(bulgeScaleMin, bulgeScaleMax), MathF.Max(bulgeScaleMin, bulgeScaleMax));
        // The middle one belongs to its owner: whether it has landed.
        module.chainStartPos = new(side, 0, bulge);
        module.tickCount = randomizeCurveDegree && chance.NextDouble() < 0.5 ? 2 : 3;
        module.maxChainCount = chance.Next(0, 2);
        module.chainLingerTimer = chance.Between(0.18f, 0.4f);
        module.boomerangReturnDelayTimer = chance.Between(0.58f, 0.84f);
    }

    void Fly(ModuleExecutor module)
    {
        const float Quickest = 1.35f,
            Slower = 0.35f;
        var curve = new Curve(this, module);
        float part = module.chainMoveTimer,
            hurry = Quickest - Slower * MathF.Min(MathF.Max(1 - part, 0.05f), 1);
        part = Math.Clamp(part + MathF.Max(module.speed, 0.01f) * module.Clock.Delta / curve.Length() * hurry, 0, 1);
        module.chainMoveTimer = part;
        module.Position = curve.At(part, out _);
        Turn(module, curve, part);
    }

    /// <summary>Along its way first, and from its turn on towards the enemy.</summary>
    void Turn(ModuleExecutor module, in Curve curve, float part)
    {
        Vector3 way;
        if (part >= MathF.Min(redirectStart, redirectEnd))
            way = module.targetPosition - module.Position;
        else
            curve.At(part, out way);
        if (way.Length() > TooNear)
            module.direction = Vector3.Normalize(way);
        Face(module, module.direction, -visualZRotationOffset);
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

        public Curve(EgoSwordBehaviorModule sword, ModuleExecutor module)
        {
            (_sword, _start, _enemy, _isCubic) = (
                sword,
                module.startPosition,
                module.targetPosition,
                module.tickCount > 2
            );
            Vector3 toEnemy = _enemy - _start;
            _behind =
                _enemy
                + (toEnemy.Length() > TooNear ? Vector3.Normalize(toEnemy) : Vector3.UnitX)
                    * MathF.Max(sword.behindOffset, TooNear);
            float length = Vector3.Distance(_behind, _start),
                side = module.chainStartPos.X,
                bulge = module.chainStartPos.Z;
            Vector3 ahead = (_behind - _start) / length,
                aside = new Vector3(-ahead.Y, ahead.X, 0) * side;
            float high = MathF.Min(0.55f * length, MathF.Max(bulge, 0.05f) * MathF.Max(sword.curveBulge, 0));
            float first = Math.Clamp(module.chainLingerTimer, 0.12f, 0.45f),
                second = Math.Clamp(module.boomerangReturnDelayTimer, first + 0.15f, 0.9f);
            _first = _start + ahead * (length * first) + aside * high;
            // The second bend is a little another one each time, but the same for all of one flight.
            float other =
                MathF.Abs(
                    MathF.Sin(
                        side * 12.9898f + bulge * 78.233f + module.tickCount * 45.164f + module.maxChainCount * 23.17f
                    ) * 43758.547f
                ) % 1;
            high *= module.maxChainCount == 1 ? -float.Lerp(0.55f, 1.1f, other) : float.Lerp(0.7f, 1.25f, other);
            _second = _start + ahead * (length * second) + aside * high;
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
            return MathF.Max(length, TooNear);
        }

        /// <summary>From the place behind the enemy to himself, softly.</summary>
        float Turned(float part)
        {
            float from = MathF.Min(_sword.redirectStart, _sword.redirectEnd),
                to = MathF.Max(_sword.redirectStart, _sword.redirectEnd);
            if (to <= from + Same)
                return part >= to ? 1 : 0;
            return Ease.Soft.At(Math.Clamp((part - from) / (to - from), 0, 1));
        }
    }
}
