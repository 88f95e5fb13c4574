/// <summary>
/// The hero's normal attack strikes an area. The hero keeps his own attack beside it, so that it can come back, and so
/// that another attack that he gets can be changed too.
/// </summary>
public sealed class KarmaPositiveMeleeToAoEDamageEffect : KarmaPositiveEffect
{
    /// <summary>Only its area and its look count. All else comes from the hero's own attack.</summary>
    public required AttackData areaNormalAttack;

    AttackData? _ownBlow,
        _ownClaws,
        _wideBlow,
        _wideClaws;

    public override void Apply(Player player)
    {
        (_ownBlow, _ownClaws) = (player.normalAttack, (player as PlayerWolf)?.wolfAttack);
        Widen(player);
        KarmaManager.Instance.OnNormalAttackRebound += Follow;
    }

    public override void CleanUp(Player player)
    {
        KarmaManager.Instance.OnNormalAttackRebound -= Follow;
        Dispose(player);
        player.normalAttack = _ownBlow ?? player.normalAttack;
        if (player is PlayerWolf wolf)
            wolf.wolfAttack = _ownClaws ?? wolf.wolfAttack;
        // If the hero was created again in the meantime, only the merged attacks are registered.
        foreach (AttackData? own in new[] { player.normalAttack, (player as PlayerWolf)?.wolfAttack })
            player.AttackSystem.RegisterAttack(AttackType.Action, own);
        base.CleanUp(player);
    }

    /// <inheritdoc cref="KarmaManager.RefreshMergeAfterNormalAttackRebound"/>
    public static void RefreshMergeAfterNormalAttackRebound(Player player) =>
        KarmaManager.Instance.RefreshMergeAfterNormalAttackRebound(player);

    /// <summary>Lets another normal attack that the hero has got strike the same area.</summary>
    void Follow(Player player)
    {
        // After being created again the hero still has the merged attack, which isn't his own.
        if (player.normalAttack != _wideBlow)
            _ownBlow = player.normalAttack;
        Widen(player);
    }

    void Widen(Player player)
    {
        Dispose(player);
        if (Register(player, _ownBlow) is { } blow)
            player.normalAttack = _wideBlow = blow;
        if (player is PlayerWolf wolf && Register(player, _ownClaws) is { } claws)
            wolf.wolfAttack = _wideClaws = claws;
    }

    AttackData? Register(Player player, AttackData? own)
    {
        AttackData? wide = AttackData.CreateKarmaMeleeAoEMerge(own, areaNormalAttack);
        player.AttackSystem.RegisterAttack(AttackType.Action, wide);
        return wide;
    }

    void Dispose(Player player)
    {
        player.AttackSystem.UnRegisterAttack(AttackType.Action, _wideBlow);
        player.AttackSystem.UnRegisterAttack(AttackType.Action, _wideClaws);
        (_wideBlow, _wideClaws) = (null, null);
    }
}
