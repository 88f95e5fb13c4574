/// <summary>A pack of star gems, for others who build on the game: see <see cref="FixedProducts.Packs"/>.</summary>
public sealed record FixedStarGemSkuDefinition(string ProductId, int Amount);
