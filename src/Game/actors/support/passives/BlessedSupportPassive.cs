/// <summary>So many blessings make the hero stronger, and again as many once more.</summary>
public sealed class BlessedSupportPassive : ActingSupportPassive
{
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new ShamanSupportPassiveEffect(owner, (int)value);
}

public sealed class ShamanSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    const float AttackIncreasePerStack = 0.03f;

    readonly Player _owner;
    readonly int _blessingsPerStack;
    int _stacks;

    public ShamanSupportPassiveEffect(Player owner, int blessingsPerStack)
    {
        (_owner, _blessingsPerStack) = (owner, blessingsPerStack);
        owner.currentPlayerBlesses.OnBlessingCountChanged += Count;
        Count(owner.currentPlayerBlesses.MyArtifacts.Count);
    }

    public void CleanUp()
    {
        _owner.currentPlayerBlesses.OnBlessingCountChanged -= Count;
        _owner.AttributeSystem.RemoveAllModifiersFromSource(this);
    }

    void Count(int blessings)
    {
        int stacks = blessings / _blessingsPerStack;
        if (stacks == _stacks)
            return;
        AttributeSystem stats = _owner.AttributeSystem;
        _stacks = stacks;
        stats.RemoveAllModifiersFromSource(this, emitDirty: false);
        if (stacks > 0)
            stats.AddModifier(
                StatType.Attack,
                new(AttackIncreasePerStack * stacks, ModifierType.Percent, this, StatModifierLayer.Run)
            );
        stats.SetDirty();
    }
}
