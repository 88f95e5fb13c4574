using Engine;

/// <summary>Explains some numbers of the HUD in notes, each of which is shown once.</summary>
static class NumberNotes
{
    public static void TellHeldItems(List<NumberName> numbers)
    {
        foreach (NumberName number in numbers)
            if (number.item is { } held && ItemManager.Instance.GetItemCount((ItemIDType)held.itemID) > 0)
                Game.Own<FirstNotes>().Tell(held);
    }

    /// <summary>
    /// Explains bought stats in a note: players overlooked a label beside such a small number, and took the heart for a
    /// spare life.
    /// </summary>
    public static void TellBoughtStats(List<NumberName> numbers)
    {
        foreach (NumberName number in numbers)
            if (number is { IsActive: true, source: not null, stat: { } bought })
                Game.Own<FirstNotes>()
                    .Tell(
                        $"bought_{bought.Name}",
                        () => $"{SignOf(number)} {number.ShownName}",
                        // What was bought for one run is gone in the next.
                        () => number.IsAlive && number.Object.IsOn
                    );
    }

    static string SignOf(NumberName number) =>
        number.Object.GetInChildren<Image>()?.picture is { } sign ? $"<sprite={sign.Name}>" : "";
}
