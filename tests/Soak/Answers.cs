using System.Text.Json.Serialization;

/// <summary>How often somebody has wished for one thing, and what he was told of it until the power went.</summary>
sealed class Answers
{
    public int Pressed { get; set; }

    /// <summary>He has seen that he got it.</summary>
    public int Told { get; set; }

    /// <summary>He may have got it without having seen it.</summary>
    public int Unsure { get; set; }

    /// <summary>One more may have been on its way when the power went.</summary>
    [JsonIgnore]
    public int Most => Told + Unsure + 1;

    /// <summary>His last wish was granted. Without power he doesn't see that any more.</summary>
    public void End(bool hasPower)
    {
        if (hasPower)
            Told++;
        else
            Unsure++;
    }
}
