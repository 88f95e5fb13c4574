/*
 * Answers the pool straight from the catalogs, so rebuilt catalogs show at the next request.
 */
using Engine;

/// <summary>What the catalogs tell the pool.</summary>
public partial class DataManager : IPoolCatalogs
{
    IEnumerable<Template> IPoolCatalogs.Items => Templates(ItemDB.All);
    IEnumerable<Template> IPoolCatalogs.Effects => Templates(_effects.Values.SelectMany(effects => effects.effects));
    IEnumerable<Template> IPoolCatalogs.Characters =>
        Templates(PlayerDB.players).Concat(Templates(EnemyDB.enemies)).Concat(Templates(EnemyDB.bosses));

    /// <summary>
    /// T is compared exactly, and only effects use the category; without one, none is found.
    /// </summary>
    public T? Find<T>(int id, EffectCategory? category)
        where T : class, IPoolableData
    {
        if (typeof(T) == typeof(Effect))
            return category is { } known ? GetEffectDB(known)?.GetEffectByID(id) as T : null;
        if (typeof(T) == typeof(EnemyData))
            return EnemyDB.GetEnemyByID(id) as T;
        if (typeof(T) == typeof(PlayerData))
            return PlayerDB.GetPlayerByID(id) as T;
        // Other types are sought among the items; a record that isn't a T gives null.
        return ItemDB.GetItemByID(id) as T;
    }

    /// <summary>
    /// Records without a prefab drop out, and a shared prefab comes once.
    /// </summary>
    static IEnumerable<Template> Templates(IEnumerable<IPoolableData> records) =>
        records.Select(record => record.PoolPrefab).OfType<Template>().Distinct();
}
