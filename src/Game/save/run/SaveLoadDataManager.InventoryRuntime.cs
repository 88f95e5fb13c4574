public partial class SaveLoadDataManager
{
    /// <summary>
    /// What the hero carries, and the account's belongings beside it, so that both can be asked for in one place.
    /// </summary>
    public sealed class InventoryRuntime(SaveLoadDataManager save)
    {
        /// <summary>In normal runs these include the karma shop's grants. The save holds them without.</summary>
        public int gold,
            keys,
            pickaxes;

        /// <summary>
        /// Shares its entry type with the stones list below, so the compiler won't notice a stack
        /// that is put into the wrong one of the two.
        /// </summary>
        public List<ItemStackSave> items = [];
        /// <summary>
        /// Stacks, not single stones. OwnedStones doesn't read this list but ownedStones, whose
        /// records carry an id, a slot and a protection mark for each stone.
        /// </summary>
        public List<ItemStackSave> stones = [];
        public List<EquipmentSaveData> equipment = [];
        /// <summary>
        /// Loose and worn stones together: a record's equipSlotIndex, or only isEquipped in old
        /// ones, tells which are worn. OwnedStones.LoadOnce fills an empty list from Server.stones
        /// before it builds from it, since the next change would otherwise save an empty list over
        /// the account's stones. That makes a new list, so adding to one leaves the other as it
        /// was.
        /// </summary>
        public List<StoneSaveData> ownedStones = [];

        /// <summary>
        /// Looked up through save at each read and not kept in a field, so the counters below
        /// follow at once if the server data is replaced. They hold no value of their own, unlike
        /// gold, keys and pickaxes.
        /// </summary>
        ServerAuthorityData Server => save.Server;

        // The server counts these, so they are changed there. Most are for others to read.
        public int crystalStones => Server.crystalStones;
        public int crystalFragments => Server.crystalFragments;
        public int starSeed => Server.starSeed;
        public int grindstone => Server.grindstone;
        public int phantasmStone => Server.phantasmStone;

        /// <summary>
        /// One counter for each rarity, and nothing is summed or converted: 2 Normal and 1 Advanced
        /// read as 2 and 1.
        /// </summary>
        public int equipmentFragmentNormal => Server.equipmentFragmentNormal;
        public int equipmentFragmentAdvanced => Server.equipmentFragmentAdvanced;
        public int equipmentFragmentRare => Server.equipmentFragmentRare;
        public int equipmentFragmentEpic => Server.equipmentFragmentEpic;
        public int equipmentFragmentLegend => Server.equipmentFragmentLegend;

        public int fragmentBronik => Server.fragmentBronik;
        public int fragmentBelfa => Server.fragmentBelfa;
        public int fragmentLuen => Server.fragmentLuen;
        public int fragmentBrogan => Server.fragmentBrogan;
        public int fragmentMukhyeon => Server.fragmentMukhyeon;
        public int fragmentE100 => Server.fragmentE100;
        public int fragmentKaen => Server.fragmentKaen;
        public int fragmentKaron => Server.fragmentKaron;
        public int fragmentTsubaki => Server.fragmentTsubaki;
        public int fragmentSilvia => Server.fragmentSilvia;
        public int fragmentShaman => Server.fragmentShaman;
        public int fragmentShinobi => Server.fragmentShinobi;
        public int fragmentChatri => Server.fragmentChatri;
        public int fragmentNiv => Server.fragmentNiv;
        public int fragmentLyncia => Server.fragmentLyncia;
        public int fragmentZin => Server.fragmentZin;
        public int fragmentRumey => Server.fragmentRumey;

        /// <summary>
        /// The tickets end at Epic, while fragments and unknown equipment also have Legend. Code
        /// that goes through the rarities can't expect five of each kind.
        /// </summary>
        public int equipmentTicketNormal => Server.equipmentTicketNormal;
        public int equipmentTicketAdvanced => Server.equipmentTicketAdvanced;
        public int equipmentTicketRare => Server.equipmentTicketRare;
        public int equipmentTicketEpic => Server.equipmentTicketEpic;
        public int skinTicket => Server.skinTicket;
        /// <summary>
        /// StoneBreaking passes the server's final count on to be kept and doesn't add the granted
        /// shards here.
        /// </summary>
        public int stoneShard => Server.stoneShard;
        public int accelerationTicket => Server.accelerationTicket;
        public int pickupCatalystStone => Server.pickupCatalystStone;
        public int ticketSunnyBeachBelpa => Server.ticketSunnyBeachBelpa;

        public int unknownEquipmentNormal => Server.unknownEquipmentNormal;
        public int unknownEquipmentAdvanced => Server.unknownEquipmentAdvanced;
        public int unknownEquipmentRare => Server.unknownEquipmentRare;
        public int unknownEquipmentEpic => Server.unknownEquipmentEpic;
        public int unknownEquipmentLegend => Server.unknownEquipmentLegend;

        public int preservedFood => Server.preservedFood;
        public int chocolate => Server.chocolate;
        /// <summary>
        /// Counted apart: none of the named fragment getters above adds it in.
        /// </summary>
        public int universalFragment => Server.universalFragment;
        public int eventCoin => Server.eventCoin;
    }
}
