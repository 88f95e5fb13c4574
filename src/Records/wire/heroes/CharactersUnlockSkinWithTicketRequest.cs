/// <summary>Gives a hero another look for a ticket.</summary>
public sealed class CharactersUnlockSkinWithTicketRequest
{
    /// <inheritdoc cref="CharacterProgressEntryFb.type"/>
    public int characterType;
    public int skinIndex;
    public string ticketItemId = "";
    public string idempotencyKey = "";
}
