using System.Numerics;
using Engine;

/// <summary>One thing on its cushion. It drops there, and once it is bought it wears a tick.</summary>
public sealed class OfferGood : Component
{
    const float FirstSeconds = 0.12f,
        StepSeconds = 0.06f,
        DropSeconds = 0.2f,
        DropHeight = 150;

    public required PackageRewardSlotView slot;
    public required Box thing,
        done;

    /// <summary>Things with a large picture for the counter. All others show their icon.</summary>
    public required Dictionary<ItemIDType, Picture> larges;

    public void Show(PackageReward reward)
    {
        slot.Show(reward.Type, reward.Amount);
        if (AccountItems.ItemOf(reward.Type) is { } item && larges.TryGetValue(item, out Picture? large))
            slot.thing.picture = large;
        done.Object.IsOn = false;
    }

    /// <param name="place">One thing drops after the other.</param>
    public void Drop(int place)
    {
        Game.Tweens.Kill(thing);
        Move(0);
        Game.Tweens.Run(thing, DropSeconds, Move)
            .With(Ease.InQuad)
            .After(FirstSeconds + place * StepSeconds)
            .InRealTime();

        void Move(float part) => thing.Shift = new Vector2(0, DropHeight * (1 - part));
    }
}
