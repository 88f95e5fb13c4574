using System.Globalization;
using Engine;

/// <summary>An event that the server runs, round after round. Each round is an event of its own, with its own name.</summary>
[Folder("events/rounds")]
public sealed class ServerEvent : ContentRecord, IChecked
{
    const string DateForm = "yyyyMMdd";

    /// <summary>By it the game knows how the event looks.</summary>
    public string resourceId = "";

    /// <summary>What is gathered in it.</summary>
    public ItemIDType currency;
    public Round round = new();

    /// <summary>So much songs can bring a day; 0 for an event without songs.</summary>
    public int songsADay;

    /// <summary>The name of the round that begins then.</summary>
    public string IdAt(long fromMs) => $"{resourceId}-{DateTimeOffset.FromUnixTimeMilliseconds(fromMs + GameDays.OffsetMinutes * 60_000L).ToString(DateForm, CultureInfo.InvariantCulture)}";

    public void Check(ContentCheck check)
    {
        check.That(resourceId.Length > 0, resourceId);
        check.That(round.IsPossible, round.last, name: nameof(round));
        check.That(songsADay >= 0, songsADay);
    }
}
