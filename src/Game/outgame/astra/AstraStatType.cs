/// <summary>The stats that the player can raise with star seeds.</summary>
public enum AstraStatType
{
    Attack = 0,
    Hp = 1,
}
