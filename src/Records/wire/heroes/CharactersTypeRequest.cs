/// <summary>Unlocks a hero, or breaks through with him.</summary>
public sealed class CharactersTypeRequest
{
    /// <inheritdoc cref="CharacterProgressEntryFb.type"/>
    public int characterType;
    public string idempotencyKey = "";
}
