using System.Numerics;

/// <summary>How a flight hits: it asks its owner's attack system to open areas.</summary>
public partial class ModuleExecutor
{
    AttackData? _persistentAreaAttackData;

    /// <summary>All areas of one wave together hit a target only once.</summary>
    int _projectileHitWaveSerial = AttackInstance.NoHitWave;

    /// <summary>The attack with which its areas hit. An area that has grown uses another one than at first.</summary>
    public AttackData HittingAttack => _persistentAreaAttackData ?? _context.AttackData;

    public void RequestColliderGeneration(Vector3 pos)
    {
        if (OwnerSystem is not { } system)
            return;
        IReadOnlyList<AttackModifier>? modifiers = ModifiersAt(pos);
        if (_projectileHitWaveSerial != AttackInstance.NoHitWave)
            system.GenerateModuleAttackTrigger(HittingAttack, pos, direction, _projectileHitWaveSerial, modifiers);
        else
            system.GenerateAttackTrigger(HittingAttack, pos, direction, oneTimeModifiers: modifiers);
    }

    /// <summary>Starts a new wave, so that everybody can be hit again.</summary>
    public void ResetProjectileHitMemory()
    {
        alreadyHitTargets.Clear();
        _projectileHitWaveSerial = _context.AttackInstance.BeginHitWave();
    }

    /// <summary>Called when the area around its owner has grown: from now on it hits with this attack.</summary>
    public void RefreshPersistentAreaAttackData(AttackData attackData)
    {
        if (_module is not IGrowingArea area)
            return;
        _persistentAreaAttackData = attackData;
        area.AdjustSpriteSize(this, attackData);
    }

    IReadOnlyList<AttackModifier>? ModifiersAt(Vector3 place)
    {
        float distance =
            projectileDistanceDamageBonusPerCell > 0
                ? Vector3.Distance(startPosition, place) * projectileDistanceDamageBonusPerCell
                : 0;
        bool isReturning = shadowFinisherBoomerangEnabled && isBoomerangReturning;
        if (distance <= 0 && projectileScaleDamageBonus <= 0 && !isReturning)
            return _context.OneTimeModifiers;
        List<AttackModifier> all = [.. _context.OneTimeModifiers ?? []];
        if (distance > 0)
            all.Add(new(this, BonusType.PercentDamage, distance));
        if (projectileScaleDamageBonus > 0)
            all.Add(new(this, BonusType.PercentDamage, projectileScaleDamageBonus));
        if (isReturning)
            all.Add(new(this, BonusType.PercentDamage, -_context.AttackData.returnPenalty));
        return all;
    }
}
