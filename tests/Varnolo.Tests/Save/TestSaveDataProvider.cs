/*
 * Gives save tests a provider with known data and converts that data between three forms.
 * TestDataModel is the form in memory, the Serializable records become the JSON text of the local
 * file, and FirestoreTestDataModel is the cloud form. Loading and resetting replace TestData as a
 * whole, while AddSimpleStruct changes it in place and marks it dirty. TestData is null until
 * Reset or a load fills it, which OnInitialize does before it registers the provider.
 */
using System.Globalization;
using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Save;

namespace Varnolo.Tests.Save;

enum SimpleEnum { ValueA = 0, ValueB = 1, ValueC = 2 }

/// <summary>
/// As a record struct it has value equality, so a loaded entry equals the saved one if all three
/// fields match.
/// </summary>
record struct SimpleStruct(SimpleEnum SimpleEnum, string SimpleString, DateTime SimpleDateTime);

/// <summary>One value of every type that saves can contain.</summary>
sealed class TestDataModel(
    int simpleInt, string simpleString, bool simpleBool, DateTime simpleDateTime, List<string> simpleStringList,
    float simpleFloat, TimeSpan simpleTimeSpan, SimpleStruct simpleStruct, List<SimpleStruct> simpleStructList) : SaveData
{
    /// <summary>
    /// Without setters, changing a single value takes a new TestDataModel. The lists can still be
    /// changed in place.
    /// </summary>
    public int SimpleInt { get; } = simpleInt;
    public string SimpleString { get; } = simpleString;
    public bool SimpleBool { get; } = simpleBool;
    public DateTime SimpleDateTime { get; } = simpleDateTime;
    public List<string> SimpleStringList { get; } = simpleStringList;
    public float SimpleFloat { get; } = simpleFloat;
    public TimeSpan SimpleTimeSpan { get; } = simpleTimeSpan;
    public SimpleStruct SimpleStruct { get; } = simpleStruct;
    public List<SimpleStruct> SimpleStructList { get; } = simpleStructList;
}

/// <summary>
/// Text form of SimpleStruct. The enum is stored by name, "ValueB" and not 1, so renaming a member
/// makes Enum.Parse throw on older text, but renumbering doesn't.
/// </summary>
sealed record SerializableSimpleStruct(string SimpleEnum, string SimpleString, string SimpleDateTime);

sealed record SerializableTestData(
    int SimpleInt, string SimpleString, bool SimpleBool, string SimpleDateTime, List<string> SimpleStringList,
    float SimpleFloat, string SimpleTimeSpan, SerializableSimpleStruct SimpleStruct, List<SerializableSimpleStruct> SimpleStructList);

/// <summary>
/// Cloud form of SimpleStruct. The enum keeps its type and the date is a Timestamp, whereas the
/// text form turns both into strings.
/// </summary>
sealed class SimpleClass
{
    public SimpleEnum SimpleEnum { get; set; }
    public string SimpleString { get; set; } = "";
    public Timestamp SimpleDateTime { get; set; }
}

sealed class FirestoreTestDataModel
{
    public int SimpleInt { get; set; }
    public string SimpleString { get; set; } = "";
    public bool SimpleBool { get; set; }
    public Timestamp SimpleDateTime { get; set; }
    public List<string> SimpleStringList { get; set; } = [];
    public float SimpleFloat { get; set; }
    /// <summary>
    /// Ticks hold a TimeSpan exactly: one second is 10,000,000, and the TimeSpan.MinValue from
    /// Reset is long.MinValue.
    /// </summary>
    public long SimpleTimeSpanTicks { get; set; }
    public SimpleClass SimpleStruct { get; set; } = new();
    public List<SimpleClass> SimpleStructList { get; set; } = [];
}

sealed class TestGameState : Varnolo.Save.Data.GameState
{
    /// <summary>
    /// Must be set before ConvertFromCloudFirestore reads it, which throws on null.
    /// </summary>
    public FirestoreTestDataModel? TestDataModel { get; set; }
}

interface ITestSaveDataProvider : IService
{
    void Reset();
    void AddSimpleStruct(SimpleEnum simpleEnum, string simpleString, DateTime simpleDateTime);
    TestDataModel TestData { get; }
}

/// <summary>Converts known data to and from the local save file and the cloud document.</summary>
sealed class TestSaveDataProvider() : BaseService(autoInitialize: false), ITestSaveDataProvider, ILocalFileSave, ICloudSave
{
    private IGameStateService _gameStateService = null!;

    public TestDataModel TestData { get; set; } = null!;

    public string DataFieldName => nameof(TestDataModel);
    public bool IsDirty => TestData.IsDirty();
    public void MarkAsDirty() => TestData.MarkAsDirty();
    public void ClearDirtyData() => TestData.ClearDirty();
    /// <summary>
    /// ClearDirtyData may have run before the save failed, so the data is marked again and IsDirty
    /// reports it for another attempt.
    /// </summary>
    public void SavingFailed() => TestData.MarkAsDirty();

    public void Reset() => TestData = new(0, "", false, DateTime.Now, [], 0, TimeSpan.MinValue, new(SimpleEnum.ValueA, "", DateTime.Now), []);

    public void AddSimpleStruct(SimpleEnum simpleEnum, string simpleString, DateTime simpleDateTime)
    {
        TestData.SimpleStructList.Add(new(simpleEnum, simpleString, simpleDateTime));
        // The list is a plain List that doesn't report additions, so the change has to be marked
        // here.
        MarkAsDirty();
    }

    public string SerializeToString()
    {
        // TimeSpan.ToString writes a culture-independent format, such as 1.02:00:00 for 26 hours,
        // which DeserializeFromString parses back with the invariant culture.
        return JsonConvert.SerializeObject(new SerializableTestData(
            TestData.SimpleInt, TestData.SimpleString, TestData.SimpleBool, SaveDateTimeUtils.ToText(TestData.SimpleDateTime), TestData.SimpleStringList,
            TestData.SimpleFloat, TestData.SimpleTimeSpan.ToString(), ToText(TestData.SimpleStruct), TestData.SimpleStructList.ConvertAll(ToText)));

        static SerializableSimpleStruct ToText(SimpleStruct value) =>
            new(value.SimpleEnum.ToString(), value.SimpleString, SaveDateTimeUtils.ToText(value.SimpleDateTime));
    }

    public void DeserializeFromString(string serializedData)
    {
        // TestData is assigned after all values have been converted, so text that can't be read
        // throws and leaves the old data in place.
        var data = JsonConvert.DeserializeObject<SerializableTestData>(serializedData)!;
        TestData = new(
            data.SimpleInt, data.SimpleString, data.SimpleBool, Date(data.SimpleDateTime), data.SimpleStringList,
            data.SimpleFloat, TimeSpan.Parse(data.SimpleTimeSpan, CultureInfo.InvariantCulture), Read(data.SimpleStruct),
            data.SimpleStructList.ConvertAll(Read));

        // Throws a FormatException unless the text matches the format exactly, so
        // SaveDateTimeUtils.ToText has to write this same format.
        static DateTime Date(string text) => DateTime.ParseExact(text, SaveDateTimeUtils.DateTimeFormat, CultureInfo.InvariantCulture);
        static SimpleStruct Read(SerializableSimpleStruct value) =>
            new(Enum.Parse<SimpleEnum>(value.SimpleEnum), value.SimpleString, Date(value.SimpleDateTime));
    }

    public object ConvertToCloudFirestore()
    {
        // The string list is passed on as the same instance, whereas ConvertAll copies the struct
        // list. A later change to TestData.SimpleStringList therefore shows in an object converted
        // earlier.
        return new FirestoreTestDataModel
        {
            SimpleInt = TestData.SimpleInt,
            SimpleString = TestData.SimpleString,
            SimpleBool = TestData.SimpleBool,
            SimpleDateTime = Timestamp.From(TestData.SimpleDateTime),
            SimpleStringList = TestData.SimpleStringList,
            SimpleFloat = TestData.SimpleFloat,
            SimpleTimeSpanTicks = TestData.SimpleTimeSpan.Ticks,
            SimpleStruct = ToCloud(TestData.SimpleStruct),
            SimpleStructList = TestData.SimpleStructList.ConvertAll(ToCloud),
        };

        static SimpleClass ToCloud(SimpleStruct value) =>
            new() { SimpleEnum = value.SimpleEnum, SimpleString = value.SimpleString, SimpleDateTime = Timestamp.From(value.SimpleDateTime) };
    }

    /// <summary>Reports no data, because save modules don't pass a <see cref="TestGameState"/>.</summary>
    Result<ConversionResult> ICloudSave.ConvertFromCloudFirestore(object? data) =>
        Result<ConversionResult>.Success(ConversionResult.DataNotFound(DataFieldName));

    public void ConvertFromCloudFirestore(Varnolo.Save.Data.GameState gameState)
    {
        // The cast throws for a plain GameState, because the field exists in TestGameState alone.
        var data = ((TestGameState)gameState).TestDataModel!;
        TestData = new(
            data.SimpleInt, data.SimpleString, data.SimpleBool, data.SimpleDateTime.ToDateTime(), data.SimpleStringList,
            data.SimpleFloat, new(data.SimpleTimeSpanTicks), Read(data.SimpleStruct), data.SimpleStructList.ConvertAll(Read));

        static SimpleStruct Read(SimpleClass value) => new(value.SimpleEnum, value.SimpleString, value.SimpleDateTime.ToDateTime());
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _gameStateService);

    protected override async Task OnInitialize()
    {
        await _gameStateService.Initialize();
        // Comes before the registration, because members such as IsDirty read TestData and would
        // throw while it's null.
        Reset();
        _gameStateService.RegisterProvider(this);
    }
}
