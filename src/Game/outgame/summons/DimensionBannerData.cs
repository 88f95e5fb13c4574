using Engine;

/// <summary>A board of prizes with a hero in its middle.</summary>
public sealed class DimensionBannerData
{
    public string Id { get; init; } = "";
    public string Name { get; init; } = "";

    /// <summary>The name of the hero that it features.</summary>
    public string CharacterType { get; init; } = "";

    /// <summary>Null for a name that this release doesn't know.</summary>
    public PlayerType? Hero => Enum.TryParse(CharacterType, ignoreCase: true, out PlayerType hero) ? hero : null;
    public bool Enabled { get; init; }
    public bool IsOpen => Enabled && !IsExpired();

    /// <summary>Unix seconds; 0 or less for no end.</summary>
    public long EndUtc { get; init; }

    /// <summary>The server's name of the stones that a draw costs.</summary>
    public string CostType { get; init; } = "";

    /// <summary>One of the two kinds of stones. <see cref="PrizeBoard"/> allows no other price.</summary>
    public ItemIDType Currency =>
        AccountItems.ItemOf(CostType) == ItemIDType.PickupCatalystStone
            ? ItemIDType.PickupCatalystStone
            : ItemIDType.CrystalStone;

    /// <summary>The price of the first draw, the second and so on.</summary>
    public IReadOnlyList<int> Costs { get; init; } = [];
    public IReadOnlyList<DimensionPoolItem> Pool { get; init; } = [];

    /// <summary>The place of the hero's prize on the board.</summary>
    public int SpecialPoolIndex { get; init; } = 4;

    /// <summary>
    /// The chance of the hero's prize in the first draw, the second and so on, from 0 to 1. Nothing reads it, since the
    /// server draws.
    /// </summary>
    public IReadOnlyList<double> SpecialProbabilities { get; init; } = [0.1, 0.3, 0.5];

    /// <param name="round">How many prizes are gone.</param>
    public int GetCostForRound(int round) => Costs.Count == 0 ? 0 : Costs[Math.Clamp(round, 0, Costs.Count - 1)];

    public PlayerData? GetHeroData() => Hero is { } hero ? DataManager.Instance.PlayerDB.GetPlayerByType(hero) : null;

    /// <summary>How long the board still lasts. A board without an end lasts longer than any other.</summary>
    public TimeLeft GetTimeLeft() => EndUtc < 1 ? new(long.MaxValue) : TimeLeft.Until(EndUtc * 1000);

    /// <summary>Writes how long the board still lasts.</summary>
    public void TellTimeLeft(Text text)
    {
        if (EndUtc < 1)
            text.Show("UI_AlwaysAvailable_Name");
        else
            GetTimeLeft().Tell(text);
    }

    public bool IsExpired() => EndUtc >= 1 && EndUtc < DailyResetPolicy.NowUtcMs / 1000;
}

/// <summary>A prize on its place.</summary>
/// <param name="Weight">Nothing reads it: the server draws.</param>
public sealed record DimensionPoolItem(string ItemId, int Weight, int Amount, string Grade = "Normal");
