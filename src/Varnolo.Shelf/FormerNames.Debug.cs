using System.Reflection;
using Stagix;
using Varnolo.Debug.Qa;
using Varnolo.Debug.Values;
using Varnolo.Debug.Visits;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
internal static partial class FormerNames
{
    extension(ManualTestManager manager)
    {
        public bool ShowQA { get => manager.IsAvailable; set => manager.IsAvailable = value; }
        public bool EnableQAOptions { get => manager.IsOn; set => manager.IsOn = value; }
        public bool ShowOnBuild { get => manager.IsListOpen; set => manager.IsListOpen = value; }
        public List<QAMethod> QaButtonMethods => manager.Buttons;
        public List<ProbexMethod> ProbexableMethods => manager.Methods;
        public void FindProbexables() => manager.FindMethods();
    }

    extension(QAMethod button)
    {
        public Stagelet Probexable => button.Script;
        public string Method => button.Id;
    }

    extension(ProbexMethod method) { public Stagelet Probexable => method.Component; }
    extension(TestField test) { public SceneObject Probexable => test.Component; }
    extension(ProbexTestScript) { public static bool IsQABUttonValid => ProbexTestScript.ShowInHalfOfAllFrames(); }

    extension(AutomatedTestManager manager)
    {
        public TestSequence? RecordOnStart => manager.RecordedSession;
        public TestSequence? SimulateOnStart => manager.ReplayedSession;
    }

    extension(SerializedFieldStorage)
    {
        public static T GetInheritedType<T>(T baseObject) where T : class => SerializedFieldStorage.RestoreDerived(baseObject);
        public static T GetBase<T>(T inherited) where T : class => SerializedFieldStorage.GetReplacedObject(inherited);
        public static T CreateInheritedType<T>(Type? type = null) where T : class => SerializedFieldStorage.Create<T>(type);
        public static FieldInfo GetBaseSerializedFieldStorageField(Type type) => SerializedFieldStorage.FindStorageField(type);
    }
}
