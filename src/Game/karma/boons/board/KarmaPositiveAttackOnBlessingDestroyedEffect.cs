using Engine;

/// <summary>Each blessing that the hero loses makes him stronger, for the rest of the run.</summary>
public sealed class KarmaPositiveAttackOnBlessingDestroyedEffect : KarmaPositiveEffect
{
    const float Least = 0.0001f;

    public required float attackPercentPerRemoval;

    Ref<Player> _boundPlayer;

    public override void Apply(Player player)
    {
        _boundPlayer = player;
        KarmaRuntimeModifiers.SetBlessingDestroyedAttackStacks(
            SaveLoadDataManager.Instance.Runtime.karmaBlessingDestroyedAttackStacks
        );
        KarmaRuntimeModifiers.OnBlessingRemoved += Count;
        Strengthen(player);
    }

    public override void CleanUp(Player player)
    {
        KarmaRuntimeModifiers.OnBlessingRemoved -= Count;
        _boundPlayer = default;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(attackPercentPerRemoval)];

    void Count(BlessInstance lost)
    {
        if (_boundPlayer.Now is not { } hero)
            return;
        KarmaRuntimeModifiers.SetBlessingDestroyedAttackStacks(KarmaRuntimeModifiers.BlessingDestroyedAttackStacks + 1);
        SaveLoadDataManager.Instance.Runtime.karmaBlessingDestroyedAttackStacks =
            KarmaRuntimeModifiers.BlessingDestroyedAttackStacks;
        Strengthen(hero);
    }

    void Strengthen(Player hero)
    {
        hero.AttributeSystem.RemoveAllModifiersFromSource(this, emitDirty: false);
        float bonus = attackPercentPerRemoval * KarmaRuntimeModifiers.BlessingDestroyedAttackStacks;
        if (bonus > Least)
            ApplyStatModifier(hero, StatType.Attack, bonus, ModifierType.Percent);
    }
}
