using Stagix;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.Qa;

/// <summary>Other names for members of the QA mode. They call a component that testers can use "probexable".</summary>
internal static class ProbexNames
{
    extension(ManualTestManager manager)
    {
        public bool ShowQA
        {
            get => manager.IsAvailable;
            set => manager.IsAvailable = value;
        }

        public bool EnableQAOptions
        {
            get => manager.IsOn;
            set => manager.IsOn = value;
        }

        public bool ShowOnBuild
        {
            get => manager.IsListOpen;
            set => manager.IsListOpen = value;
        }

        public List<QAMethod> QaButtonMethods => manager.Buttons;

        public List<ProbexMethod> ProbexableMethods => manager.Methods;

        public void FindProbexables() => manager.FindMethods();
    }

    extension(QAMethod button)
    {
        public Stagelet Probexable => button.Script;

        public string Method => button.Id;
    }

    extension(ProbexMethod method)
    {
        public Stagelet Probexable => method.Component;
    }

    extension(TestField test)
    {
        public SceneObject Probexable => test.Component;
    }

    extension(ProbexTestScript)
    {
        /// <summary>Whether the script's button is shown in this frame, which is random.</summary>
        public static bool IsQABUttonValid => ProbexTestScript.ShowInHalfOfAllFrames();
    }
}
