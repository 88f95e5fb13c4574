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

    /// <param name="restSeconds">How long the hands must rest before a key closes the words.</param>
    public IEnumerator Co_AwaitPress(float restSeconds)
    {
        double stillSince = Clock.RealTime;
        while (AreShown)
        {
            waitsForTap.Object.IsOn |= Game.Own<RestingHands>().HaveRested(stillSince, restSeconds);
            yield return null;
        }
    }

    protected override void Disabled() => waitsForTap.Object.IsOn = false;
}
