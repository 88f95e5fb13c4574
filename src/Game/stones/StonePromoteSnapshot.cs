/// <summary>A stone as it was, or as it will be, around a promotion.</summary>
public sealed record StonePromoteSnapshot(
    StoneItem Data,
    ItemRarity Rarity,
    List<StoneSubOption> SubOptions,
    int RerollCount
)
{
    public static StonePromoteSnapshot Of(StoneInstance stone) =>
        new(stone.Data, stone.CurrentRarity, [.. stone.SubOptions], stone.RerollCount);

    public void Restore(StoneInstance stone) => stone.RestorePromoteSnapshot(Data, Rarity, SubOptions, RerollCount);
}
