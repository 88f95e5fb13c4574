/// <summary>The heroes of the account, and what it has collected for them.</summary>
public sealed class CharactersAuthorityResponse
{
    public bool ok;
    public string error = "";

    /// <summary>When null, the device keeps what it knows.</summary>
    public CharacterFragmentSnapshotFb? fragments;

    /// <summary>By name. Null when the answer has none, as after most changes.</summary>
    public Dictionary<string, CommonCharacterFragmentEntryFb>? commonFragments;

    /// <inheritdoc cref="fragments"/>
    public List<CharacterProgressEntryFb>? characterProgress;
    public int skinTicket;
    public bool idempotent;
}

public class CharacterFragmentSnapshotFb
{
    public int fragmentBronik;
    public int fragmentBelfa;
    public int fragmentLuen;
    public int fragmentBrogan;
    public int fragmentMukhyeon;
    public int fragmentE100;
    public int fragmentKaen;
    public int fragmentKaron;
    public int fragmentTsubaki;
    public int fragmentSilvia;
    public int fragmentShaman;
    public int fragmentShinobi;
    public int fragmentChatri;
    public int fragmentNiv;
    public int fragmentLyncia;
    public int fragmentZin;
    public int fragmentRumey;
}

public sealed class CommonCharacterFragmentEntryFb
{
    public int itemId;
    public int count;
}

public class CharacterProgressEntryFb
{
    /// <summary>A value of <see cref="PlayerType"/>.</summary>
    public int type;
    public bool isUnlocked;
    public int breakthroughLevel;
    public List<int>? unlockedSkinIndices;
}
