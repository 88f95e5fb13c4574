/*
 * Indexes effects by effectID for GetEffectByID, which gives null for an unknown number. Of two
 * effects with one number the first is found, while the later one is logged and stays only in the
 * list.
 */
using Engine;

/// <summary>The effects of one category by their numbers.</summary>
public sealed class BaseEffectDatabase
{
    readonly Dictionary<int, Effect> _byID = [];

    public BaseEffectDatabase(IEnumerable<Effect> all)
    {
        effects = [.. all];
        foreach (Effect effect in effects)
            if (!_byID.TryAdd(effect.effectID, effect))
                Log.Warning(
                    $"{effect} has the number {effect.effectID} of {_byID[effect.effectID]} and is never seen."
                );
    }

    public IReadOnlyList<Effect> effects { get; }

    public Effect? GetEffectByID(int id) => _byID.GetValueOrDefault(id);
}
