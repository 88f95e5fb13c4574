/*
 * Lets a finished charged attack start a timed form. PerformAttackAction wraps the callback of
 * chargeAttack so that BecomeWolf follows it, and while _form holds the running routine it swaps
 * whatever attack is asked for with wolfAttack. EndForm undoes the change when the time is up, on
 * death, on disabling and at the reset of a run. Apart from that, Update looks around at intervals
 * for wounded foes and adjusts a speed bonus. Both kinds of bonus are attribute modifiers under
 * separate source objects, so that one can be removed without touching the other.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// His charged strike turns him into a wolf for a while: stronger and quicker, but easily hurt, and with claws in place
/// of all other attacks. In either form he is quicker while a badly wounded foe, his prey, is near.
/// </summary>
public sealed class PlayerWolf : Player
{
    public const float WolfFormIncomingDamageMultiplier = 2;

    const int CellsToPrey = 2;
    const float SecondsBetweenLooks = 0.5f;

    public required AttackData wolfAttack;
    public required List<OtherForm> forms;
    public required Template change;

    /// <summary>In seconds, as is what the third breakthrough adds.</summary>
    public float wolfTransformTime = 20,
        breakthrough3LongerForm = 10;

    /// <summary>The bonuses of the wolf. Each counts from its breakthrough on, and with level 0 always.</summary>
    public List<BreakthroughBonus> wolfBonuses = [];

    // As parts of 1: how much health his prey has left at most, and how much quicker it makes him.
    public float preyLife = 0.3f,
        breakthrough5PreyLife = 0.5f,
        preySpeed = 0.2f,
        bossPreySpeed = 0.1f;

    readonly object _wolfSource = new(),
        _preySource = new();
    /// <summary>
    /// The picture he wore just before the change, which EndForm gives back.
    /// </summary>
    Picture? _ownLook;

    /// <summary>Runs as long as he is a wolf.</summary>
    Routine? _form;
    /// <summary>
    /// The bonus now applied, 0 for none. ChangeSpeed compares with it, so it must match the
    /// modifiers under _preySource.
    /// </summary>
    float _speedByPrey;
    double _nextLook;
    bool _isLeftPaw;

    /// <summary>
    /// With the default values 20 seconds, and 30 from the third breakthrough on.
    /// </summary>
    float FormSeconds => wolfTransformTime + (BreakthroughLevel >= 3 ? breakthrough3LongerForm : 0);
    float PreyLife => BreakthroughLevel >= 5 ? breakthrough5PreyLife : preyLife;

    public bool IsWolf => _form is not null;

    /// <summary>A wolf charges nothing.</summary>
    public override bool UsesActiveSkillChargeBar => !IsWolf;

    public override bool CanHold => !IsWolf;

    protected override IEnumerable<AttackData> ActionAttacks => base.ActionAttacks.Append(wolfAttack);

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        // The modifier went with the old stats. If the old number stayed here, ChangeSpeed would
        // take an equal bonus for one already applied and skip it.
        _speedByPrey = 0;
        // All stats began anew, and only his weakness would be left.
        if (IsWolf)
            AddWolfBonuses();
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        EndForm();
        ChangeSpeed(0);
    }

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        // This comes before the check for chargeAttack, so a wolf's strike never leads to
        // BecomeWolf and can't prolong the form.
        if (IsWolf)
            return base.PerformAttackAction(wolfAttack, onAttackStart, onAttackComplete, onAttackTiming);
        if (attackData != chargeAttack)
            return base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);
        return base.PerformAttackAction(
            attackData,
            onAttackStart,
            () =>
            {
                // The caller's callback runs first, while he still has his own shape. He may be
                // dead by now, and a form begun then would come after the EndForm in HandleDeath.
                onAttackComplete?.Invoke();
                if (!IsDie)
                    BecomeWolf();
            },
            onAttackTiming
        );
    }

    public override void StartCasting()
    {
        if (!IsWolf)
            base.StartCasting();
    }

    public override bool IsWallBreakEligibleAttackData(AttackData? data) =>
        base.IsWallBreakEligibleAttackData(data) || data == wolfAttack;

    public override float GetIncomingDamageMultiplier(DamageInfo info) =>
        base.GetIncomingDamageMultiplier(info) * (IsWolf ? WolfFormIncomingDamageMultiplier : 1);

    public override string GetPassiveDescription(string format) =>
        Fill(format, Percent(PreyLife), Percent(preySpeed), Percent(bossPreySpeed));

    public override string GetActiveDescription(string format) =>
        Fill(
            format,
            PercentOf(chargeAttack),
            (int)MathF.Round(FormSeconds),
            Percent(WolfBonus(0, StatType.MoveSpeed)),
            Percent(WolfBonus(0, StatType.Attack)),
            WolfFormIncomingDamageMultiplier,
            MathF.Round(wolfAttack.colliderData.customShapeSize.X)
        );

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, Percent(WolfBonus(1, StatType.CriticalDamage))),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, breakthrough3LongerForm),
            5 => Fill(format, Percent(WolfBonus(5, StatType.DefenceRate)), Percent(breakthrough5PreyLife)),
            _ => format,
        };

    /// <summary>He strikes with one paw after the other. Each hits the cell ahead and the one on its side.</summary>
    protected override TargetingResult? AimOf(AttackData attack)
    {
        if (attack != wolfAttack || ThisGrid is not { } cell || Ahead(cell, Direction) is not { } ahead)
            return base.AimOf(attack);
        // Turns the way ahead by a quarter and halves it, so the aim lies on the border between
        // the cell ahead and its neighbour. For a way of (1, 0) halfLeft is (0, 0.5), and the
        // other paw aims at (0, -0.5) from the cell ahead.
        Vector3 way = ahead.vector3Pos - cell.vector3Pos,
            halfLeft = new Vector3(-way.Y, way.X, 0) / 2;
        return new([ahead.vector3Pos + (_isLeftPaw ? halfLeft : -halfLeft)]);
    }

    protected override void LetGo(AttackData attack)
    {
        // The paws change here and not in AimOf, which may thus be asked repeatedly without
        // altering the aim.
        if (attack == wolfAttack)
            _isLeftPaw = !_isLeftPaw;
        base.LetGo(attack);
    }

    protected override void Update()
    {
        base.Update();
        if (IsDie || !Clock.IsOver(_nextLook))
            return;
        // A bonus can come, or outlast its prey, by about this interval too late.
        _nextLook = Clock.Time + SecondsBetweenLooks;
        ChangeSpeed(SpeedByPrey());
    }

    protected override void HandleDeath()
    {
        EndForm();
        base.HandleDeath();
    }

    protected override void Disabled()
    {
        EndForm();
        base.Disabled();
    }

    void BecomeWolf()
    {
        // With 1 health left he pays nothing, so the change itself can't kill him: 3 becomes 2,
        // but 1 stays 1. The shield is handed back as it was.
        int level = BreakthroughLevel;
        // The change costs him 1 health, until the last breakthrough.
        if (level < 5 && CurrentHp > 1)
            HealthSystem.SetCurrentHealth(CurrentHp - 1, CurrentShield);
        HideChargeBar(true);
        _form = Run(Co_BeWolf(FormSeconds));
        AddWolfBonuses();
        // Must be read before ShowAs replaces the picture.
        _ownLook = Renderer.picture;
        ShowAs(OtherForm.Of(forms, _ownLook));
    }

    /// <summary>
    /// Does nothing unless he is a wolf, so callers needn't check. Clearing _form is what makes
    /// IsWolf false.
    /// </summary>
    void EndForm()
    {
        if (_form is not { } form)
            return;
        _form = null;
        form.Stop();
        AttributeSystem.RemoveAllModifiersFromSource(_wolfSource);
        ShowAs(_ownLook);
    }

    IEnumerator Co_BeWolf(float seconds)
    {
        yield return Wait.Seconds(seconds);
        EndForm();
    }

    /// <summary>
    /// Adds without removing, so none may be in place beforehand. At level 3 the bonuses of levels
    /// 0 to 3 count, while one of level 5 doesn't.
    /// </summary>
    void AddWolfBonuses()
    {
        int level = BreakthroughLevel;
        foreach (BreakthroughBonus bonus in wolfBonuses)
            if (level >= bonus.level)
                AttributeSystem.AddModifier(
                    bonus.stat,
                    new(bonus.amount, bonus.kind, _wolfSource, StatModifierLayer.Run)
                );
    }

    void ShowAs(Picture? look)
    {
        Renderer.picture = look;
        if (IsActive)
            Pool.Get(change, Object.Position);
    }

    /// <summary>
    /// Takes the largest bonus and not the sum: a wounded boss beside a wounded common foe gives
    /// 0.2 by default, not 0.3. A foe exactly at the limit counts as prey, and without prey the
    /// result is 0.
    /// </summary>
    float SpeedByPrey()
    {
        float speed = 0,
            life = PreyLife;
        foreach (Grid cell in new CellSquare(ThisGrid, CellsToPrey))
            if (
                cell.GridEntity is Character { IsDie: false, HealthSystem: { MaxHp: >= 1 } health } prey
                && health.Faction != HealthSystem.Faction
                && health.HealthRatio <= life
            )
                speed = Math.Max(speed, IsPowerfulEnemy(prey) ? bossPreySpeed : preySpeed);
        return speed;
    }

    /// <summary>A boss, or a part of one.</summary>
    static bool IsPowerfulEnemy(Character prey) => prey.Object.GetInParents<EnemyBoss>() is not null;

    /// <summary>
    /// Replaces the old bonus instead of adding to it; 0 only removes it. An unchanged speed
    /// returns early, which spares the attributes a change at each look.
    /// </summary>
    void ChangeSpeed(float speed)
    {
        if (speed == _speedByPrey)
            return;
        _speedByPrey = speed;
        AttributeSystem.RemoveAllModifiersFromSource(_preySource);
        if (speed > 0)
            AttributeSystem.AddActionSpeedModifier(
                new(speed, ModifierType.Percent, _preySource, StatModifierLayer.Run)
            );
    }

    /// <summary>
    /// First throws if no bonus matches, so the descriptions need entries in wolfBonuses for level
    /// 0 (MoveSpeed and Attack), level 1 (CriticalDamage) and level 5 (DefenceRate).
    /// </summary>
    float WolfBonus(int level, StatType stat) =>
        wolfBonuses.First(bonus => bonus.level == level && bonus.stat == stat).amount;
}
