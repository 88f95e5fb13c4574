/// <summary>What blessings on the board are matched by.</summary>
public enum BlessTag
{
    Power = 0,
    Time = 1,
    Chance = 2,
    Scale = 3,

    /// <summary>Matches every tag.</summary>
    Oblivion = 4,

    /// <summary>Takes no part in matching.</summary>
    Joker = 5,
}
