/// <summary>Buys a hero another look.</summary>
public sealed class CharactersPurchaseSkinRequest
{
    /// <inheritdoc cref="CharacterProgressEntryFb.type"/>
    public int characterType;
    public int skinIndex;
    public string idempotencyKey = "";
}
