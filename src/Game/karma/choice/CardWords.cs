using System.Collections;
using Engine;

/// <summary>
/// Explains the cards to a new player, beside the hero. Any press has closed such words until now, so it closes these,
/// too: nothing can be chosen before they are gone.
/// </summary>
public sealed class CardWords : Component
{
    /// <summary>Shown as long as the words are news.</summary>
    public required Box bubble;

    /// <summary>Asks for a press, once no key can be meant for the fight any more.</summary>
    public required Box waitsForTap;

    public bool AreShown => bubble.Object.IsOn;

    public void Close() => bubble.Object.IsOn = false;

    public IEnumerator Co_AwaitPress()
    {
        var shown = new ShownSince(leastRestSeconds: ShownSince.FightRestSeconds);
        while (AreShown)
        {
            waitsForTap.Object.IsOn = shown.TakesPresses;
            yield return null;
        }
    }

    protected override void Disabled() => waitsForTap.Object.IsOn = false;
}
