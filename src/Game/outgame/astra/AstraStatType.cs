/// <summary>What star seeds raise.</summary>
public enum AstraStatType
{
    Attack = 0,
    Hp = 1,
}
