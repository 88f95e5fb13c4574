using System.Runtime.CompilerServices;

/// <summary>Where the save keeps how many the account has of what the server counts.</summary>
public static class AccountCounts
{
    /// <summary>Null for what isn't counted there.</summary>
    public static int? Of(ServerAuthorityData account, ItemIDType item)
    {
        ref int count = ref PlaceOf(account, item);
        return Unsafe.IsNullRef(ref count) ? null : count;
    }

    /// <summary>False, and nothing is kept, for what isn't counted there.</summary>
    public static bool TrySet(ServerAuthorityData account, ItemIDType item, long count)
    {
        ref int place = ref PlaceOf(account, item);
        if (Unsafe.IsNullRef(ref place)) return false;
        place = (int)Math.Clamp(count, 0, int.MaxValue);
        return true;
    }

    static ref int PlaceOf(ServerAuthorityData account, ItemIDType item)
    {
        switch (item)
        {
            case ItemIDType.CrystalFragment: return ref account.crystalFragments;
            case ItemIDType.PreservedFood: return ref account.preservedFood;
            case ItemIDType.Chocolate: return ref account.chocolate;
            case ItemIDType.UniversalFragment: return ref account.universalFragment;
            case ItemIDType.EventCoin: return ref account.eventCoin;
            case ItemIDType.EquipmentFragmentNormal: return ref account.equipmentFragmentNormal;
            case ItemIDType.EquipmentFragmentAdvanced: return ref account.equipmentFragmentAdvanced;
            case ItemIDType.EquipmentFragmentRare: return ref account.equipmentFragmentRare;
            case ItemIDType.EquipmentFragmentEpic: return ref account.equipmentFragmentEpic;
            case ItemIDType.EquipmentFragmentLegend: return ref account.equipmentFragmentLegend;
            case ItemIDType.SkinTicket: return ref account.skinTicket;
            case ItemIDType.EquipmentTicketNormal: return ref account.equipmentTicketNormal;
            case ItemIDType.EquipmentTicketAdvanced: return ref account.equipmentTicketAdvanced;
            case ItemIDType.EquipmentTicketRare: return ref account.equipmentTicketRare;
            case ItemIDType.EquipmentTicketEpic: return ref account.equipmentTicketEpic;
            case ItemIDType.StoneShard: return ref account.stoneShard;
            case ItemIDType.AccelerationTicket: return ref account.accelerationTicket;
            case ItemIDType.UnknownEquipmentNormal: return ref account.unknownEquipmentNormal;
            case ItemIDType.UnknownEquipmentAdvanced: return ref account.unknownEquipmentAdvanced;
            case ItemIDType.UnknownEquipmentRare: return ref account.unknownEquipmentRare;
            case ItemIDType.UnknownEquipmentEpic: return ref account.unknownEquipmentEpic;
            case ItemIDType.UnknownEquipmentLegend: return ref account.unknownEquipmentLegend;
            case ItemIDType.FragmentBronik: return ref account.fragmentBronik;
            case ItemIDType.FragmentBelfa: return ref account.fragmentBelfa;
            case ItemIDType.FragmentLuen: return ref account.fragmentLuen;
            case ItemIDType.FragmentBrogan: return ref account.fragmentBrogan;
            case ItemIDType.FragmentMukhyeon: return ref account.fragmentMukhyeon;
            case ItemIDType.FragmentE100: return ref account.fragmentE100;
            case ItemIDType.FragmentKaen: return ref account.fragmentKaen;
            case ItemIDType.FragmentKaron: return ref account.fragmentKaron;
            case ItemIDType.FragmentTsubaki: return ref account.fragmentTsubaki;
            case ItemIDType.FragmentSilvia: return ref account.fragmentSilvia;
            case ItemIDType.FragmentShaman: return ref account.fragmentShaman;
            case ItemIDType.FragmentShinobi: return ref account.fragmentShinobi;
            case ItemIDType.FragmentChatri: return ref account.fragmentChatri;
            case ItemIDType.FragmentNiv: return ref account.fragmentNiv;
            case ItemIDType.FragmentLyncia: return ref account.fragmentLyncia;
            case ItemIDType.FragmentZin: return ref account.fragmentZin;
            case ItemIDType.FragmentRumey: return ref account.fragmentRumey;
            case ItemIDType.PickupCatalystStone: return ref account.pickupCatalystStone;
            case ItemIDType.TicketSunnyBeachBelpa: return ref account.ticketSunnyBeachBelpa;
            default: return ref Unsafe.NullRef<int>();
        }
    }
}
