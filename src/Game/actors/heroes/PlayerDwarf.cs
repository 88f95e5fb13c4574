using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Goes into each run with more pickaxes. Breakthroughs make its slam crush a lone foe, guard it for a moment, and let
/// a second slam follow.
/// </summary>
public sealed class PlayerDwarf : Player
{
    const string dwarfSkillBuffID = "Dwarf_3rd_SkillBuff";

    public int bonusPickaxeCount = 5;

    /// <summary>How much each of its blows shakes the room, also where nobody stands.</summary>
    public required float blowShake;

    /// <summary>How much harder the slam strikes a lone foe: 1 for twice as hard.</summary>
    public required float breakthrough1Bonus;

    /// <summary>
    /// How much the slam guards it at the third breakthrough, as a part of all damage, and for how long.
    /// </summary>
    public required float breakthrough3Defence,
        breakthrough3Seconds;

    /// <summary>The second slam, and how many seconds after the first one it comes.</summary>
    public required AttackData fiveBreakThroughAttackData;
    public required float breakthrough5Seconds;

    readonly List<Shape> _touched = [];
    readonly HashSet<Character> _foes = [];
    Routine? _guard;
    bool _isNextNormalAttackCrit;

    /// <summary>
    /// Called when a run begins. The pickaxes are saved with it, so a player who continues the run doesn't get them
    /// again.
    /// </summary>
    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        ItemManager.Instance.AddPickaxes(bonusPickaxeCount);
        _isNextNormalAttackCrit = false;
        EndGuard();
    }

    public override void PerformSkillActionFromCasting(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        int chargeSkillLevel = 0
    )
    {
        bool isCharged = CurrentState == CharacterState.Casting;
        base.PerformSkillActionFromCasting(attackData, onAttackStart, onAttackComplete, chargeSkillLevel);
        if (!isCharged || BreakthroughLevel < 3)
            return;
        EndGuard();
        AttributeSystem.AddModifier(
            StatType.DefenceRate,
            new(breakthrough3Defence, ModifierType.Const, dwarfSkillBuffID, StatModifierLayer.Run)
        );
        _guard = After(breakthrough3Seconds, EndGuard);
        _isNextNormalAttackCrit = true;
    }

    public override string GetPassiveDescription(string format) => Fill(format, bonusPickaxeCount);

    public override string GetActiveDescription(string format) => Fill(format, PercentOf(chargeAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, 1 + breakthrough1Bonus),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, breakthrough3Seconds, Percent(breakthrough3Defence)),
            5 => Fill(format, PercentOf(fiveBreakThroughAttackData), 1),
            _ => format,
        };

    protected override void LetGo(AttackData attack)
    {
        AttackSystem.ShakeCameraWithIntensity(blowShake);
        if (attack == normalAttack && _isNextNormalAttackCrit)
        {
            _isNextNormalAttackCrit = false;
            AttackSystem.GenerateAttack(attack, this, new(this, BonusType.OnetimeCritical, 1));
            return;
        }
        if (attack == chargeAttack && BreakthroughLevel >= 5)
            Run(Co_Echo());
        if (attack == chargeAttack && BreakthroughLevel >= 1 && GetEnemyCountInAttackRange(attack) == 1)
            AttackSystem.GenerateAttack(attack, this, new(this, BonusType.PercentDamage, breakthrough1Bonus));
        else
            base.LetGo(attack);
    }

    protected override void Disabled()
    {
        EndGuard();
        base.Disabled();
    }

    IEnumerator Co_Echo()
    {
        yield return Wait.Seconds(breakthrough5Seconds);
        if (!IsDie)
            AttackSystem.GenerateAttack(fiveBreakThroughAttackData, this);
    }

    void EndGuard()
    {
        _guard?.Stop();
        _guard = null;
        AttributeSystem.RemoveAllModifiersFromSource(dwarfSkillBuffID);
    }

    int GetEnemyCountInAttackRange(AttackData attack)
    {
        _foes.Clear();
        foreach (Vector3 place in PlacesToStrike(attack))
            Collect(attack.colliderData, new(place.X, place.Y));
        return _foes.Count;
    }

    void Collect(in ColliderData area, Vector2 middle)
    {
        Contacts contacts = Game.Contacts;
        uint all = ~contacts.MaskOf(AttackCollider.Layer);
        _touched.Clear();
        if (area.colliderShape == ColliderShapeType.Circle)
            contacts.InCircle(middle, area.colliderRange / 2, all, _touched);
        else
            contacts.InBox(middle, area.BoxSize, area.AngleFor(Direction), all, _touched);
        foreach (Shape shape in _touched)
            if (
                shape.Object.GetInParents<IDamageable>() is { IsHittable: true, Faction: Faction.Enemy }
                && shape.Object.GetInParents<Character>() is { } foe
            )
                _foes.Add(foe);
    }
}
