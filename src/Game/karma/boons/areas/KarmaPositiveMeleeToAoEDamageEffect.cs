/// <summary>
/// The hero's normal attack strikes an area. The hero keeps his own attack beside it, so that it can come back, and so
/// that another attack that he gets can be changed too.
/// </summary>
public sealed class KarmaPositiveMeleeToAoEDamageEffect : KarmaPositiveEffect
{
    /// <summary>Only its area and its look count. All else comes from the hero's own attack.</summary>
    public required AttackData areaNormalAttack;

    public override void Apply(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.KarmaMeleeToAoENormalAttackData = areaNormalAttack;
        if (!stats.KarmaMeleeToAoEActive)
        {
            stats.KarmaMeleeToAoESavedNormalAttack = player.normalAttack;
            stats.KarmaMeleeToAoESavedWolfAttack = (player as PlayerWolf)?.wolfAttack;
        }
        stats.KarmaMeleeToAoEActive = true;
        Merge(player, stats);
        KarmaManager.Instance.OnNormalAttackRebound += RefreshMergeAfterNormalAttackRebound;
    }

    public override void CleanUp(Player player)
    {
        KarmaManager.Instance.OnNormalAttackRebound -= RefreshMergeAfterNormalAttackRebound;
        if (player.AttributeSystem is { KarmaMeleeToAoEActive: true } stats)
        {
            Dispose(player, stats);
            player.normalAttack = stats.KarmaMeleeToAoESavedNormalAttack ?? player.normalAttack;
            if (player is PlayerWolf wolf)
                wolf.wolfAttack = stats.KarmaMeleeToAoESavedWolfAttack ?? wolf.wolfAttack;
            // If the hero was created again in the meantime, only the merged attacks are registered.
            foreach (AttackData? own in new[] { player.normalAttack, (player as PlayerWolf)?.wolfAttack })
                player.AttackSystem.RegisterAttack(AttackType.Action, own);
            stats.KarmaMeleeToAoEActive = false;
            stats.KarmaMeleeToAoENormalAttackData = null;
            stats.KarmaMeleeToAoESavedNormalAttack = null;
            stats.KarmaMeleeToAoESavedWolfAttack = null;
        }
        base.CleanUp(player);
    }

    /// <summary>Lets another normal attack that the hero has got strike the same area.</summary>
    public static void RefreshMergeAfterNormalAttackRebound(Player player)
    {
        if (player.AttributeSystem is not { KarmaMeleeToAoEActive: true } stats)
            return;
        // After being created again the hero still has the merged attack, which isn't his own.
        if (player.normalAttack != stats.KarmaMeleeToAoEMergedNormalAttack)
            stats.KarmaMeleeToAoESavedNormalAttack = player.normalAttack;
        Merge(player, stats);
    }

    static void Merge(Player player, AttributeSystem stats)
    {
        Dispose(player, stats);
        if (Register(player, stats, stats.KarmaMeleeToAoESavedNormalAttack) is { } normal)
            player.normalAttack = stats.KarmaMeleeToAoEMergedNormalAttack = normal;
        if (player is PlayerWolf wolf && Register(player, stats, stats.KarmaMeleeToAoESavedWolfAttack) is { } claws)
            wolf.wolfAttack = stats.KarmaMeleeToAoEMergedWolfAttack = claws;
    }

    static AttackData? Register(Player player, AttributeSystem stats, AttackData? own)
    {
        AttackData? merged = AttackData.CreateKarmaMeleeAoEMerge(own, stats.KarmaMeleeToAoENormalAttackData);
        player.AttackSystem.RegisterAttack(AttackType.Action, merged);
        return merged;
    }

    static void Dispose(Player player, AttributeSystem stats)
    {
        player.AttackSystem.UnRegisterAttack(AttackType.Action, stats.KarmaMeleeToAoEMergedNormalAttack);
        player.AttackSystem.UnRegisterAttack(AttackType.Action, stats.KarmaMeleeToAoEMergedWolfAttack);
        (stats.KarmaMeleeToAoEMergedNormalAttack, stats.KarmaMeleeToAoEMergedWolfAttack) = (null, null);
    }
}
