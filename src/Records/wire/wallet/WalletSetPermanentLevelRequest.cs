/// <summary>The karma shop has raised a stat for good.</summary>
public sealed class WalletSetPermanentLevelRequest
{
    /// <summary>A name of <see cref="KarmaShopStatType"/>.</summary>
    public string permanentType = "";
    public int level;
}
