/// <summary>What the server knows of the karma shop.</summary>
public sealed class KarmaAccount
{
    /// <summary>Levels from the first death that it hasn't heard of.</summary>
    readonly Dictionary<KarmaShopStatType, int> _owed = [];

    public void Owe(KarmaShopStatType stat) => _owed[stat] = _owed.GetValueOrDefault(stat) + 1;
}
