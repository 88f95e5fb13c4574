/// <summary>Bonuses that hold while the hero has enough health, little health, or a shield.</summary>
sealed class ConditionalBonuses(Player player, List<WornEffect> effects)
{
    readonly object _source = new();
    bool _isRefreshing,
        _isOutdated;

    /// <summary>
    /// Gives the bonuses that hold now and takes the others back. A bonus may change the very health ratio that it
    /// depends on, and could switch itself on and off for ever. So changes that come during a refresh cause only one
    /// more.
    /// </summary>
    /// <param name="isForced">The worn pieces have changed, so the bonuses are given anew.</param>
    public void Refresh(bool isForced)
    {
        if (_isRefreshing)
        {
            _isOutdated = true;
            return;
        }
        _isRefreshing = true;
        try
        {
            _isOutdated = false;
            Switch(isForced);
            if (_isOutdated)
                Switch(isForced: false);
        }
        finally
        {
            _isRefreshing = false;
        }
    }

    public void Remove() => player.AttributeSystem.RemoveAllModifiersFromSource(_source, emitDirty: false);

    void Switch(bool isForced)
    {
        AttributeSystem stats = player.AttributeSystem;
        bool isDue = isForced;
        foreach (WornEffect effect in effects)
            if (effect is ConditionalBonus bonus && bonus.IsOn != bonus.Holds)
            {
                bonus.IsOn = !bonus.IsOn;
                isDue = true;
            }
        if (!isDue)
            return;
        stats.BeginBatchUpdate();
        Remove();
        foreach (WornEffect effect in effects)
            if (effect is ConditionalBonus { IsOn: true } bonus)
                stats.AddModifier(bonus.Stat, new(bonus.Value, bonus.Modifier, _source, StatModifierLayer.Run));
        stats.EndBatchUpdate();
    }
}
