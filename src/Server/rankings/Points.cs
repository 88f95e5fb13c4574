using System.Globalization;

namespace Server;

/// <summary>What a player has reached on a board.</summary>
/// <param name="Floor">Decides between players on the same level. Null on boards with a single number.</param>
readonly record struct Points(long First, long? Floor = null)
{
    public string Text =>
        Floor is { } floor
            ? string.Create(CultureInfo.InvariantCulture, $"Lv.{First} / {floor}F")
            : First.ToString("N0", CultureInfo.InvariantCulture);
}
