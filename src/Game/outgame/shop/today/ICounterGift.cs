namespace OutGame.Backend;

/// <summary>A gift that can be taken once a day.</summary>
public interface ICounterGift : IFreeGift
{
    /// <summary>What the player gets.</summary>
    IReadOnlyList<RewardPopup.RewardItemData> Holds { get; }

    /// <summary>Whether the server has said how things stand. Until then nobody can take it.</summary>
    bool IsKnown { get; }
    bool CanClaim { get; }

    /// <summary>How long it is until the next gift.</summary>
    double SecondsLeft { get; }

    /// <summary>Gives it to the player with his tap.</summary>
    Task Give();
}
