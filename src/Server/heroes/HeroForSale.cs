namespace Server;

/// <summary>
/// The part of a hero that the server needs: how to unlock the hero and the skins. The game reads more from the same
/// file.
/// </summary>
[Folder("heroes")]
public sealed class HeroForSale : ContentRecord, IChecked
{
    public required PlayerType playerType;
    public int starGrade = 3;

    /// <summary>The skins that can be bought, beginning with number 1. Number 0 is the hero's own.</summary>
    public List<LookForSale> skins = [];

    public void Check(ContentCheck check) => check.That(playerType < PlayerType.Total, playerType);
}

public sealed class LookForSale
{
    /// <summary>The price in skin tickets.</summary>
    public int unlockPrice;
    public bool purchaseDisabled;
}
