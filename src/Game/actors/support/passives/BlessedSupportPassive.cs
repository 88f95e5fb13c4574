/// <summary>Makes the hero stronger for every few blessings that he has.</summary>
public sealed class BlessedSupportPassive : ActingSupportPassive
{
    public required float attackPerStack;

    /// <summary>
    /// The value is how many blessings make one stack; the cast drops any fraction, so 3.9 counts
    /// as 3.
    /// </summary>
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new ShamanSupportPassiveEffect(owner, (int)value, attackPerStack);
}

public sealed class ShamanSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    readonly Player _owner;
    readonly int _blessingsPerStack;
    readonly float _attackPerStack;
    int _stacks;

    public ShamanSupportPassiveEffect(Player owner, int blessingsPerStack, float attackPerStack)
    {
        _owner = owner;
        _blessingsPerStack = blessingsPerStack;
        _attackPerStack = attackPerStack;
        owner.currentPlayerBlesses.OnBlessingCountChanged += Count;
        // The event reports only later changes, so blessings that the hero already has are counted
        // here.
        Count(owner.currentPlayerBlesses.MyArtifacts.Count);
    }

    public void CleanUp()
    {
        _owner.currentPlayerBlesses.OnBlessingCountChanged -= Count;
        _owner.AttributeSystem.RemoveAllModifiersFromSource(this);
    }

    void Count(int blessings)
    {
        // Whole division: with 3 blessings per stack, 7 blessings make 2 stacks, and an eighth
        // changes nothing.
        int stacks = blessings / _blessingsPerStack;
        if (stacks == _stacks)
            return;
        AttributeSystem stats = _owner.AttributeSystem;
        _stacks = stacks;
        // One modifier carries all stacks, so the old one must go before the new one is added. It
        // goes silently; SetDirty below reports the change, even when no stacks are left and
        // nothing is added.
        stats.RemoveAllModifiersFromSource(this, emitDirty: false);
        if (stacks > 0)
            stats.AddModifier(
                StatType.Attack,
                new(_attackPerStack * stacks, ModifierType.Percent, this, StatModifierLayer.Run)
            );
        stats.SetDirty();
    }
}
