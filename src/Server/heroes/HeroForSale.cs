namespace Server;

/// <summary>
/// A hero and his looks, as far as the server counts with them. The game reads more from the same file.
/// </summary>
[Folder("heroes")]
public sealed class HeroForSale : ContentRecord, IChecked
{
    public required PlayerType playerType;
    public int starGrade = 3;

    /// <summary>Look 1 is the first.</summary>
    public List<LookForSale> skins = [];

    public void Check(ContentCheck check) => check.That(playerType < PlayerType.Total, playerType);
}

public sealed class LookForSale
{
    /// <summary>In skin tickets.</summary>
    public int unlockPrice;
    public bool purchaseDisabled;
}
