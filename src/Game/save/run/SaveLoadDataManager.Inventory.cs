/// <summary>What the hero carries, and the account's belongings beside it, so that both can be asked for in one place.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>
    /// The live counterpart of the saved RunInventory. Gold, keys, pickaxes and the two lists of
    /// stacks travel both ways between them; the rest is filled from the server's data.
    /// </summary>
    public sealed class InventoryRuntime
    {
        /// <summary>In normal runs with what the karma shop has granted; the save holds them without.</summary>
        public int gold, keys, pickaxes;

        // Counted by the server and only mirrored here.
        public int crystalStones, crystalFragments, starSeed, grindstone, phantasmStone;
        /// <summary>
        /// A change made only here doesn't last: the next commit or load copies the server's number
        /// over it. If 10 are shown and the server has 7, 7 remain.
        /// </summary>
        public int equipmentFragmentNormal, equipmentFragmentAdvanced, equipmentFragmentRare, equipmentFragmentEpic, equipmentFragmentLegend;
        /// <summary>
        /// A new fragment needs a field here and a line in CopyFragments, or it stays at 0.
        /// </summary>
        public int fragmentBronik, fragmentBelfa, fragmentLuen, fragmentBrogan, fragmentMukhyeon, fragmentE100, fragmentKaen, fragmentKaron, fragmentTsubaki, fragmentSilvia, fragmentShaman, fragmentShinobi, fragmentChatri, fragmentNiv, fragmentLyncia, fragmentZin, fragmentRumey;
        public int equipmentTicketNormal, equipmentTicketAdvanced, equipmentTicketRare, equipmentTicketEpic, skinTicket, stoneShard, accelerationTicket, pickupCatalystStone, ticketSunnyBeachBelpa;
        public int unknownEquipmentNormal, unknownEquipmentAdvanced, unknownEquipmentRare, unknownEquipmentEpic, unknownEquipmentLegend;
        public int preservedFood, chocolate, universalFragment, eventCoin;

        /// <summary>
        /// Belongs to the run: committed to the save and loaded from it, unlike the equipment and
        /// owned stones below.
        /// </summary>
        public List<ItemStackSave> items = [];
        public List<ItemStackSave> stones = [];
        /// <summary>
        /// Filled by LoadSaveIntoRuntime. ReconcileAuthorityRuntimeFromServer leaves it alone, so
        /// refreshing the counts doesn't refresh this list.
        /// </summary>
        public List<EquipmentSaveData> equipment = [];
        public List<StoneSaveData> ownedStones = [];
    }

    /// <summary>
    /// Overwrites and doesn't add, so calling it again does no harm. It runs on each commit and
    /// each load, and leaves gold, keys, pickaxes and the lists as they are.
    /// </summary>
    public void ReconcileAuthorityRuntimeFromServer(RunRuntime runtime)
    {
        (InventoryRuntime own, ServerAuthorityData server) = (runtime.inventory, Server);
        // The counters are paired by hand. One that is left out raises no error; it just keeps its
        // old number in the live run.
        own.crystalStones = server.crystalStones;
        own.crystalFragments = server.crystalFragments;
        own.starSeed = server.starSeed;
        own.grindstone = server.grindstone;
        own.phantasmStone = server.phantasmStone;
        own.equipmentFragmentNormal = server.equipmentFragmentNormal;
        own.equipmentFragmentAdvanced = server.equipmentFragmentAdvanced;
        own.equipmentFragmentRare = server.equipmentFragmentRare;
        own.equipmentFragmentEpic = server.equipmentFragmentEpic;
        own.equipmentFragmentLegend = server.equipmentFragmentLegend;
        own.equipmentTicketNormal = server.equipmentTicketNormal;
        own.equipmentTicketAdvanced = server.equipmentTicketAdvanced;
        own.equipmentTicketRare = server.equipmentTicketRare;
        own.equipmentTicketEpic = server.equipmentTicketEpic;
        own.skinTicket = server.skinTicket;
        own.stoneShard = server.stoneShard;
        own.accelerationTicket = server.accelerationTicket;
        own.pickupCatalystStone = server.pickupCatalystStone;
        own.ticketSunnyBeachBelpa = server.ticketSunnyBeachBelpa;
        own.unknownEquipmentNormal = server.unknownEquipmentNormal;
        own.unknownEquipmentAdvanced = server.unknownEquipmentAdvanced;
        own.unknownEquipmentRare = server.unknownEquipmentRare;
        own.unknownEquipmentEpic = server.unknownEquipmentEpic;
        own.unknownEquipmentLegend = server.unknownEquipmentLegend;
        own.preservedFood = server.preservedFood;
        own.chocolate = server.chocolate;
        own.universalFragment = server.universalFragment;
        own.eventCoin = server.eventCoin;
        // The fragments have their own method because they can also be refreshed alone.
        CopyFragments(server, own);
    }

    /// <summary>
    /// For the live run only, and without saving. Tickets, crystals and the other counts keep their
    /// numbers until the next full reconcile.
    /// </summary>
    public void ReconcileAuthorityFragmentsToRuntime() => CopyFragments(Server, Runtime.inventory);

    /// <summary>
    /// Shared by the full and the partial refresh, so that both cover the same fragments. It needs
    /// no instance: the caller picks the source and the inventory to fill.
    /// </summary>
    static void CopyFragments(ServerAuthorityData server, InventoryRuntime own)
    {
        own.fragmentBronik = server.fragmentBronik;
        own.fragmentBelfa = server.fragmentBelfa;
        own.fragmentLuen = server.fragmentLuen;
        own.fragmentBrogan = server.fragmentBrogan;
        own.fragmentMukhyeon = server.fragmentMukhyeon;
        own.fragmentE100 = server.fragmentE100;
        own.fragmentKaen = server.fragmentKaen;
        own.fragmentKaron = server.fragmentKaron;
        own.fragmentTsubaki = server.fragmentTsubaki;
        own.fragmentSilvia = server.fragmentSilvia;
        own.fragmentShaman = server.fragmentShaman;
        own.fragmentShinobi = server.fragmentShinobi;
        own.fragmentChatri = server.fragmentChatri;
        own.fragmentNiv = server.fragmentNiv;
        own.fragmentLyncia = server.fragmentLyncia;
        own.fragmentZin = server.fragmentZin;
        own.fragmentRumey = server.fragmentRumey;
    }
}
