using System.Text;
using Engine;

/// <summary>Lists all steps of equipment, and what each merge takes.</summary>
public sealed class MergeGuide : PopupUI
{
    public required Text steps;

    protected override void OnOpen() => steps.WriteBy(Write);

    static string Write()
    {
        var text = new StringBuilder();
        List<EquipmentStep> all = Game.Of<Content>().Get<EquipmentGrowth>(EquipmentGrowth.ResourceName).steps;
        for (int i = 0; i + 1 < all.Count; i++)
        {
            if (all[i].materials == 0 || EquipmentMergeManager.IsBlocked(all[i].rarity, all[i].tier))
                continue;
            string takes = Game.Of<Texts>()
                .Format(
                    all[i].takesSlot ? "merge.guide_slot" : "merge.guide_same",
                    all[i].materials,
                    EquipmentNames.OfRarity(all[i].rarity)
                );
            text.Append(NameOf(all[i]))
                .Append("  >  ")
                .Append(NameOf(all[i + 1]))
                .Append('\n')
                .Append("<needed>")
                .Append(takes);
            if (all[i].phantasmStones > 0)
                text.Append("  <sprite=icons/rune> ").Append(all[i].phantasmStones);
            text.Append("</needed>\n");
        }
        return text.ToString().TrimEnd();
    }

    static string NameOf(EquipmentStep step) =>
        EquipmentNames.OfRarity(step.rarity) + string.Concat(Enumerable.Repeat("<sprite=icons/star>", step.tier));
}
