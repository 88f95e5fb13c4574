using System.Text.Json.Serialization;

/// <summary>How often a player has asked for one kind of thing, and what he was told until the power failed.</summary>
sealed class Answers
{
    public int Pressed { get; set; }

    /// <summary>How often he was told that he got it.</summary>
    public int Told { get; set; }

    /// <summary>How often he may have got it without being told.</summary>
    public int Unsure { get; set; }

    /// <summary>
    /// The most that he can have got: one more request may have been on its way when the power failed.
    /// </summary>
    [JsonIgnore]
    public int Most => Told + Unsure + 1;

    /// <summary>Counts the last request, which was granted. If the power has failed, he wasn't told any more.</summary>
    public void End(bool hasPower)
    {
        if (hasPower)
            Told++;
        else
            Unsure++;
    }
}
