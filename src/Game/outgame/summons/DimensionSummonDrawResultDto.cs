/// <summary>What a draw from a board of prizes has brought, or why it brought nothing.</summary>
public sealed class DimensionSummonDrawResultDto
{
    public bool Success;
    public string Error = "";

    /// <summary>This was drawn before, and is told again.</summary>
    public bool Idempotent;

    /// <summary>Of what is paid with; -1 when nobody knows.</summary>
    public long RemainingCurrency = -1;
    public string CurrencyKey = "",
        BannerId = "";

    /// <summary>How many prizes are gone.</summary>
    public int TotalDrawn;
    public List<DimensionDrawItemDto> Items = [];
}

/// <param name="PoolIndex">The place where it lay.</param>
public sealed record DimensionDrawItemDto(string ItemId, int Amount, string Grade, int PoolIndex);
