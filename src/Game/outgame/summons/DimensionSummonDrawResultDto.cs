/// <summary>What a draw from a board of prizes has brought, or why it brought nothing.</summary>
public sealed class DimensionSummonDrawResultDto
{
    public bool Success;
    public string Error = "";

    /// <summary>The prize was drawn before, and the server only tells of it again.</summary>
    public bool Idempotent;

    /// <summary>How many stones the player has left to pay with; -1 when nobody knows.</summary>
    public long RemainingCurrency = -1;
    public string CurrencyKey = "";

    /// <summary>Nothing reads it, since the caller has chosen the board.</summary>
    public string BannerId = "";

    /// <summary>How many prizes are gone.</summary>
    public int TotalDrawn;
    public List<DimensionDrawItemDto> Items = [];
}

/// <param name="Grade">Nothing reads it: the board tells the grades of its prizes.</param>
/// <param name="PoolIndex">The place where it lay.</param>
public sealed record DimensionDrawItemDto(string ItemId, int Amount, string Grade, int PoolIndex);
