/*
 * Draws blessings at random, one by one, and clears each from the board, from the hero and from
 * the marks of the offers before telling the player. The buffs are reapplied and a checkpoint is
 * requested once, after the last draw.
 */
using Engine;

/// <summary>Takes some of the hero's blessings, and tells which.</summary>
public sealed class KarmaNegativeRemoveRandomBlessingEffect : KarmaNegativeLossEffect
{
    public required int count;

    public override object[] GetDescriptionArguments() => [count];

    protected override bool CanBePaid => BingoManager.Instance.HasBlessings;

    protected override void Take(Player player)
    {
        PlayerBlesses owned = player.currentPlayerBlesses;
        IChance draws = Draws;
        // Ends early when the hero has fewer: a count of 3 with 2 blessings takes both and stops.
        for (int left = count; left > 0 && owned.MyArtifacts.Count > 0; left--)
        {
            // The upper bound is read again for each draw, since every removal shortens the
            // collection.
            BlessInstance lost = owned.MyArtifacts.Values.ElementAt(draws.Next(0, owned.MyArtifacts.Count));
            BingoManager.Instance.ClearSlotByInstanceId(lost.InstanceID);
            owned.RemoveBlessing(lost.InstanceID);
            BlessManager.Instance.Offers.UnmarkBlessingAsGloballyAcquired(lost.BaseData.itemID);
            Tell(lost.BaseData);
        }
        owned.ReapplyAllBuffs();
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: false);
    }

    static void Tell(Bless lost)
    {
        Texts texts = Game.Of<Texts>();
        string words = texts.Format("cards.blessing_lost", texts.Of(lost.localizedName));
        Game.Own<FirstNotes>().TellNews($"<sprite={lost.itemIcon.Name}> {words}");
    }
}
