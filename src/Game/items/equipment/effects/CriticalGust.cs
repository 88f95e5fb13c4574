/*
 * Keeps a timed bonus to critical damage: Begin starts a routine that sets _bonus, Refresh turns
 * that field into a modifier tagged with _source, and the routine's finally block clears both.
 */
using System.Collections;
using Engine;

/// <summary>Raises critical damage for some seconds. A new gust replaces the last one.</summary>
sealed class CriticalGust(Player player)
{
    readonly object _source = new();
    float _bonus;
    Routine? _blowing;

    public void Begin(float bonus, float seconds)
    {
        // Stopped before the new one starts, since an old routine that ended later would set
        // _bonus to 0 and take the new bonus away.
        _blowing?.Stop();
        _blowing = player.Run(Co_Blow(bonus, seconds));
    }

    public void End() => _blowing?.Stop();

    /// <summary>
    /// Removes before it adds, so repeated calls don't stack the bonus.
    /// </summary>
    public void Refresh()
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.BeginBatchUpdate();
        stats.RemoveAllModifiersFromSource(_source, emitDirty: false);
        if (_bonus > 0)
            stats.AddModifier(StatType.CriticalDamage, new(_bonus, ModifierType.Const, _source, StatModifierLayer.Run));
        stats.EndBatchUpdate();
    }

    IEnumerator Co_Blow(float bonus, float seconds)
    {
        _bonus = bonus;
        Refresh();
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            _bonus = 0;
            Refresh();
        }
    }
}
